package app.zelori.callkeeper

import android.Manifest.permission.CAMERA
import android.Manifest.permission.RECORD_AUDIO
import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.app.Service
import android.content.Intent
import android.content.pm.PackageManager.PERMISSION_GRANTED
import android.content.pm.ServiceInfo.FOREGROUND_SERVICE_TYPE_CAMERA
import android.content.pm.ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE
import android.os.IBinder
import android.util.Log
import androidx.core.app.NotificationCompat
import androidx.core.app.ServiceCompat

/** As long as it runs, microphone and camera stay open when the user leaves the app. */
class CallService : Service() {
  override fun onBind(intent: Intent?): IBinder? = null

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    val types = allowedTypes()
    if (types == 0) {
      stopSelf()
      return START_NOT_STICKY
    }
    try {
      ServiceCompat.startForeground(this, NOTIFICATION, notification(), types)
    } catch (error: RuntimeException) {
      // The app is no longer in front. It asks again when it is.
      Log.w("CallService", "The call has no hold on its media", error)
      stopSelf()
    }
    return START_NOT_STICKY
  }

  /** Android refuses a service that names a device which the user hasn't allowed. */
  private fun allowedTypes() =
    (if (isGranted(RECORD_AUDIO)) FOREGROUND_SERVICE_TYPE_MICROPHONE else 0) or
      (if (isGranted(CAMERA)) FOREGROUND_SERVICE_TYPE_CAMERA else 0)

  private fun isGranted(permission: String) = checkSelfPermission(permission) == PERMISSION_GRANTED

  /** That of the phone's call screen serves both, unless it still tells how the call before has ended. */
  private fun notification(): Notification {
    val manager = getSystemService(NotificationManager::class.java)
    val shown = manager.activeNotifications.firstOrNull { it.id == NOTIFICATION && it.isOngoing }?.notification
    return shown?.takeIf { it.channelId == CHANNEL } ?: ownNotification(manager)
  }

  private fun ownNotification(manager: NotificationManager): Notification {
    val channel = NotificationChannel(CHANNEL, "Текущие звонки", NotificationManager.IMPORTANCE_DEFAULT)
    channel.setSound(null, null)
    manager.createNotificationChannel(channel)
    val launch = packageManager.getLaunchIntentForPackage(packageName)
    return NotificationCompat.Builder(this, CHANNEL)
      .setSmallIcon(resources.getIdentifier("notification_icon", "drawable", packageName))
      .setContentTitle("Идёт звонок")
      .setContentIntent(PendingIntent.getActivity(this, 0, launch, PendingIntent.FLAG_IMMUTABLE))
      .setCategory(NotificationCompat.CATEGORY_CALL)
      .setOngoing(true)
      .build()
  }

  private companion object {
    /** Both are those of the call screen's package. */
    const val NOTIFICATION = 8400
    const val CHANNEL = "expo_callkit_telecom_ongoing"
  }
}
