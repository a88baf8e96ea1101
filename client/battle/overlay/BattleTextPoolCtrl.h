#pragma once

#include "client/assets/pools/PoolCtrl.h"

#include <string>

class Text;
class UIImageText;

// A short text of a battle that comes out of a pool, such as the number over somebody who was hit. It goes back by itself,
// DelayReleaseTime seconds after its content was set.
class BattleTextPoolCtrl final : public PoolCtrl {
public:
    void SetValue(std::string text);
    void SetImageNum(int number);  // without a sign
    void SetSprite(int id);        // a picture alone

private:
    static const Class<BattleTextPoolCtrl> s_Class;

    Ref<Text> textComponent;
    Ref<UIImageText> ImgText;
    float DelayReleaseTime = 1;
};
