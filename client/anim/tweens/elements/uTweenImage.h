#pragma once

#include "client/anim/tweens/uTweener.h"

class Image;

// Changes how much of its image is filled; the image's type has to be Filled. Setting the value doesn't change the image: only the
// tween's steps do.
class uTweenImage : public uTweener {
public:
    float from = 0, to = 0;
    float value = 0;

    static uTweenImage* Begin(Image& image, float from, float to, float duration, float delay);

    Image* CacheImage();  // the Image on the tween's object

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenImage> s_Class;

    Ref<Image> m_Image;
};
