#pragma once

#include "client/anim/tweens/uTweener.h"

class Image;

// Fills its image, which has to be one of the filled type. The value is the amount that it showed last; setting it shows
// nothing.
class uTweenImage : public uTweener {
public:
    float from = 0, to = 0;
    float value = 0;

    static uTweenImage* Begin(Image& image, float from, float to, float duration, float delay);

    Image* CacheImage();

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenImage> s_Class;

    Ref<Image> m_Image;
};
