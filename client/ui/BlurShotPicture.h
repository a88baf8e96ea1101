#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

template <class T> class Class;

// For a picture of the screen in a RawImage. When the screen gets another shape, it shows the part that still fits, and isn't pulled out of
// shape.
class BlurShotPicture final : public Behaviour, public RectListener {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

private:
    static const Class<BlurShotPicture> s_Class;

    Vector2 m_WholeSize;  // at which all of it is seen
};
