/*
 * Keeps a blurred picture in proportion when its rectangle changes, by showing only a middle part
 * of the texture. It listens to the rectangle while it is enabled.
 */
#include "client/ui/BlurShotPicture.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RawImage.h"

#include <algorithm>

void BlurShotPicture::OnEnabled() {
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    // Noted only once, so enabling it again later doesn't take a changed size for the whole one.
    if (m_WholeSize == Vector2())
        m_WholeSize = rect.Size();
    rect.AddListener(*this);
    // Needed at once, since the size may have changed while this was disabled.
    OnRectChanged();
}

void BlurShotPicture::OnDisabled() { RectTransform::OfOrMake(GetSceneObject()).RemoveListener(*this); }

void BlurShotPicture::OnRectChanged() {
    auto* const image = GetSceneObject().GetComponent<RawImage>();
    const Vector2 size = RectTransform::OfOrMake(GetSceneObject()).Size();
    // Sizes of 0 would lead to a division by zero below.
    if (!image || std::min({size.x, size.y, m_WholeSize.x, m_WholeSize.y}) <= 0)
        return;
    // If 2000 x 1000 shrinks to 1000 x 1000, this is 0.5: width is 0.5, height 1, and the part
    // starts at 0.25.
    const float wider = size.x / size.y * m_WholeSize.y / m_WholeSize.x;
    const float width = std::min(wider, 1.0f), height = std::min(1 / wider, 1.0f);
    image->SetUvRect({(1 - width) / 2, (1 - height) / 2, width, height});
}

const Class<BlurShotPicture> BlurShotPicture::s_Class("BlurShotPicture", [](Builder<BlurShotPicture>& c) { c.Base<Behaviour>(); });
