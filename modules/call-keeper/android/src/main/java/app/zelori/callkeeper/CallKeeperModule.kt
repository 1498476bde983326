package app.zelori.callkeeper

import android.content.Context
import android.content.Intent
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.ReactContext
import com.facebook.react.jstasks.HeadlessJsTaskConfig
import com.facebook.react.jstasks.HeadlessJsTaskContext
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Lets a call go on while the app is in the background or the phone is locked. */
class CallKeeperModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("CallKeeper")

    // In the background, JavaScript's timers stand still unless a task runs.
    AsyncFunction("startTask") { name: String ->
      val task = HeadlessJsTaskConfig(name, Arguments.createMap(), 0, true)
      HeadlessJsTaskContext.getInstance(context as ReactContext).startTask(task)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("holdMedia") {
      context.startService(Intent(context, CallService::class.java)) != null
    }

    AsyncFunction("releaseMedia") {
      context.stopService(Intent(context, CallService::class.java))
    }
  }
}
