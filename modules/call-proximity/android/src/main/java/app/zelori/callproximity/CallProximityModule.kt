package app.zelori.callproximity

import android.content.Context
import android.os.PowerManager
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Switches the screen off while the phone is at the ear. */
class CallProximityModule : Module() {
  private var lock: PowerManager.WakeLock? = null

  override fun definition() = ModuleDefinition {
    Name("CallProximity")

    Function("setProximityScreenOff") { isOn: Boolean -> if (isOn) hold() else release() }

    OnDestroy { release() }
  }

  @Synchronized
  private fun hold() {
    if (lock != null) return
    val power = appContext.reactContext?.getSystemService(Context.POWER_SERVICE) as? PowerManager ?: return
    if (!power.isWakeLockLevelSupported(PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK)) return
    lock = power.newWakeLock(PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK, "zelori:call").apply {
      setReferenceCounted(false)
      acquire()
    }
  }

  /** A screen that is dark at the ear stays so until the phone is taken away. */
  @Synchronized
  private fun release() {
    lock?.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
    lock = null
  }
}
