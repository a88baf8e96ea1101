#pragma once

#include "client/assets/pools/PoolCtrl.h"

#include <string>

class Text;
class UIImageText;

// A short text of a battle, such as the number over somebody who was hit. Each template of a TextHPValueCtrl needs this component, which
// puts the text back into its pool DelayReleaseTime seconds after its content was set.
class BattleTextPoolCtrl final : public PoolCtrl {
public:
    void SetValue(std::string text);
    void SetImageNum(int number);  // shows the number without its sign
    void SetSprite(int id);        // shows the picture with this id

private:
    static const Class<BattleTextPoolCtrl> s_Class;

    Ref<Text> textComponent;
    Ref<UIImageText> ImgText;
    float DelayReleaseTime = 1;
};
