#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

#include <vector>

class Image;
class Text;
template <class T> class Class;

// Gives its element the width (ApplyWidth) and the height (ApplyHeight) of its content: the sum of the images and texts below it, or the
// size of its first child. Images and texts that were missing or inactive when this component was created only count after ForceUpdate.
class PreferredAutoSize final : public Behaviour {
public:
    void UpdateSize();
    void ForceUpdate();  // looks for images and texts anew, and updates the size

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
