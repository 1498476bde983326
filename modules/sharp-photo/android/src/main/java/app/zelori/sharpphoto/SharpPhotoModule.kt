package app.zelori.sharpphoto

import android.net.Uri
import com.facebook.drawee.backends.pipeline.Fresco
import com.facebook.drawee.drawable.ScalingUtils
import com.facebook.drawee.view.SimpleDraweeView
import com.facebook.imagepipeline.common.ResizeOptions
import com.facebook.imagepipeline.request.ImageRequestBuilder
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Every phone can draw as many, on each side of a picture. React Native takes half of them. */
private const val MOST_PIXELS = 4096

/** A photo for fingers that enlarge it. It comes from where React Native keeps what it has loaded. */
class SharpPhotoModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("SharpPhoto")

    View(SimpleDraweeView::class) {
      Prop("uri") { view: SimpleDraweeView, uri: String ->
        val request = ImageRequestBuilder.newBuilderWithSource(Uri.parse(uri))
          .setResizeOptions(ResizeOptions(MOST_PIXELS, MOST_PIXELS, MOST_PIXELS.toFloat()))
          .setAutoRotateEnabled(true)
          // Kept, its 64 MB would take the room of all other pictures.
          .disableMemoryCache()
          .build()
        view.hierarchy.setActualImageScaleType(ScalingUtils.ScaleType.FIT_CENTER)
        view.controller = Fresco.newDraweeControllerBuilder()
          .setImageRequest(request)
          // It covers the picture that moves.
          .setAutoPlayAnimations(true)
          .build()
      }
    }
  }
}
