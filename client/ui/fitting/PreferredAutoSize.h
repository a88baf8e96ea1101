#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

#include <vector>

class Image;
class Text;
template <class T> class Class;

// Gives its element the size of its content: the sum of all images and texts below it, or the size of its first child.
class PreferredAutoSize final : public Behaviour {
public:
    void UpdateSize();
    void ForceUpdate();  // with the images and texts that are there now

    void OnCreated() override { Collect(); }
    void OnEnabled() override;
    void OnFrame() override;

private:
    static const Class<PreferredAutoSize> s_Class;

    void TakeOwnSize();
    void Collect();
    Vector2 Measure() const;

    bool FindImage = false, FindText = false;
    Vector2 DefaultSize, Offset;
    bool ApplyWidth = false, ApplyHeight = false;
    float MaxWidth = 0;
    bool NeedUpdate = false;
    bool DelayUpdate = true;

    Ref<RectTransform> ownRect;
    std::vector<Ref<Image>> childImages;
    std::vector<Ref<Text>> childTexts;
};
