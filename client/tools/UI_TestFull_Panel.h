#pragma once

#include "engine/object/Behaviour.h"

class Button;
class Camera;
class Text;

// For developers who fit screens to a device: a panel that shows the position of one of its buttons, updated in each frame.
class UI_TestFull_Panel final : public Behaviour {
public:
    void OnFrame() override;

private:
    static const Class<UI_TestFull_Panel> s_Class;

    Ref<Text> Text_Desc;
    Ref<Button> Button_Close;
    Ref<Text> Text_Close, Text_Change;  // not used, like UI_Camera; older panels set them
    Ref<Camera> UI_Camera;
};
