#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

template <class T> class Class;

// Keeps a picture of the screen in a RawImage undistorted: when the screen gets another shape, only the part that still fits is shown.
class BlurShotPicture final : public Behaviour, public RectListener {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

private:
    static const Class<BlurShotPicture> s_Class;

    Vector2 m_WholeSize;  // of the rectangle, when it shows the whole picture
};
