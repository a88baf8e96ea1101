#include "client/battle/overlay/BattleTextPoolCtrl.h"

#include "client/ui/text/UIImageText.h"
#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/ui/Text.h"

#include <cstdint>
#include <cstdlib>

// These functions call Release first, since their next line throws when the template lacks the component that shows the content. Without
// a Release, the object would never go back to its pool.

void BattleTextPoolCtrl::SetValue(std::string text) {
    Release(DelayReleaseTime);
    textComponent->SetText(std::move(text));
}

void BattleTextPoolCtrl::SetImageNum(int number) {
    Release(DelayReleaseTime);
    ImgText->SetValue(ToText(std::abs(std::int64_t{number})));
}

void BattleTextPoolCtrl::SetSprite(int id) {
    Release(DelayReleaseTime);
    ImgText->SetSprite(id);
}

const Class<BattleTextPoolCtrl> BattleTextPoolCtrl::s_Class("BattleTextPoolCtrl", [](Builder<BattleTextPoolCtrl>& c) {
    c.Base<PoolCtrl>();
    c.Saved("textComponent", &BattleTextPoolCtrl::textComponent);        // shows words
    c.Saved("ImgText", &BattleTextPoolCtrl::ImgText);                    // shows numbers, and pictures
    c.Saved("DelayReleaseTime", &BattleTextPoolCtrl::DelayReleaseTime);  // seconds until the text goes back to its pool
});
