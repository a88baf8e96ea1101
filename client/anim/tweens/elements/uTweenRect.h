#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/ui/RectTransform.h"

// Changes the size delta of its RectTransform. The value is the one that was shown last: setting it doesn't change the rectangle.
class uTweenRect : public uTween<Vector2> {
public:
    static uTweenRect* Begin(RectTransform& rect, const Vector2& from, const Vector2& to, float duration, float delay);

    RectTransform* CacheRectTransform() const { return RectTransform::Of(&GetTransform()); }

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenRect> s_Class;
};
