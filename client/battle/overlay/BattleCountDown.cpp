/*
 * Counts down by comparing the rounded-up game time of this frame with that of the last one, and
 * writes the number into the Text while it is 0 or more.
 */
#include "client/battle/overlay/BattleCountDown.h"

#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <limits>
#include <utility>

void BattleCountDown::OnFrame() {
    const int second = Math::CeilToInt(Clock::PhysicsTime());
    // The exchange stores the new second whether or not the number changes. After
    // SetStartTime(10), the number is 11, and a step from second 0 to 42 makes it 10. It goes on
    // falling below 0, so the limit prevents an overflow.
    if (second > std::exchange(m_currentTime, second) && m_countNumber > std::numeric_limits<int>::min())
        --m_countNumber;
    if (m_countNumber >= 0)
        GetSceneObject().Need<Text>().SetText(ToText(m_countNumber));
}

const Class<BattleCountDown> BattleCountDown::s_Class("BattleCountDown", [](Builder<BattleCountDown>& c) {
    c.Base<Behaviour>();
    c.Function("SetStartTime", &BattleCountDown::SetStartTime);
    c.Variable("m_currentTime", &BattleCountDown::m_currentTime);
    c.Variable("m_countNumber", &BattleCountDown::m_countNumber);
});
