#pragma once

#include "client/assets/packs/UIABConfigClass.h"
#include "engine/object/Behaviour.h"

// Gives the image of its object a picture out of the picture tables, once, when it starts.
class LanguageImage final : public Behaviour {
public:
    int ImageId = 0;  // the picture's id in the table of CfgType; 0 or less: the image stays as it is
    UIConfigTypeEnum CfgType = UIConfigTypeEnum::UIOther;

    void OnStarted() override;

private:
    static const Class<LanguageImage> s_Class;
};
