/*
 * Fills an image bit by bit: each step works out the amount, stores it in value, then hands it to
 * the Image that was found on the object.
 */
#include "client/anim/tweens/elements/uTweenImage.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

uTweenImage* uTweenImage::Begin(Image& image, float from, float to, float duration, float delay) {
    auto* const tween = uTweener::Begin<uTweenImage>(image.GetSceneObject(), duration);
    if (!tween)
        return nullptr;
    // Until the first step, value shows the start.
    tween->value = from;
    tween->from = from;
    tween->to = to;
    tween->delay = delay;
    // Comes last, so that from, to and delay are in place if a step runs here.
    tween->EndIfInstant();
    return tween;
}

Image* uTweenImage::CacheImage() {
    // The Image is looked up until one is found, then kept, so the warning comes once for each
    // Image found. An image of another type still gets its fill amount.
    if (!m_Image) {
        m_Image = GetSceneObject().GetComponent<Image>();
        if (m_Image && m_Image->Type() != ImageType::Filled)
            Log::Warning("[uTweenImage] To use tween the image type must be [Image.Type.Filled]");
    }
    return m_Image.Get();
}

void uTweenImage::OnTweenUpdate(float factor, bool) {
    // Not clamped: from 0 to 0.8, a factor of 1.1 gives 0.88.
    value = from + (to - from) * factor;
    if (Image* const image = CacheImage())
        image->SetFillAmount(value);
}

const Class<uTweenImage> uTweenImage::s_Class("Motiva.uTweenImage", [](Builder<uTweenImage>& c) {
    c.Base<uTweener>();
    c.Field("from", &uTweenImage::from);  // the image's FillAmount at the start
    c.Field("to", &uTweenImage::to);      // the image's FillAmount at the end
    c.Variable("value", &uTweenImage::value);
    c.Property("cacheImage", &uTweenImage::CacheImage);
    c.Function("Begin", &uTweenImage::Begin);
});
