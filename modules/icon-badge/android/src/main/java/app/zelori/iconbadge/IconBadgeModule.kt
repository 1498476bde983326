package app.zelori.iconbadge

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import me.leolin.shortcutbadger.ShortcutBadger

/** The number on the app's icon, on phones whose home screen takes one. */
class IconBadgeModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("IconBadge")

    AsyncFunction("setCount") { count: Int ->
      ShortcutBadger.applyCount(appContext.reactContext, count)
    }
  }
}
