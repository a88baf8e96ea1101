#include "client/ui/gestures/FGTouch.h"

#include "client/ui/UITools.h"
#include "engine/base/Format.h"
#include "engine/events/EventSystem.h"
#include "engine/events/RayCaster.h"
#include "engine/frame/Clock.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

FGTouch& FGTouch::populateWithTouch(const Touch& touch) {
    position = touch.Position;
    deltaPosition = touch.DeltaPosition;
    deltaTime = touch.DeltaTime;
    tapCount = touch.TapCount;
    if (touch.Phase == TouchPhase::Began) {
        startPosition = position;
        startTime = Clock::Time();
        farthestMove = 0;
        checkTouchOverUI();
    }
    farthestMove = std::max(farthestMove, Distance(startPosition, position));
    phase = touch.Phase == TouchPhase::Canceled ? TouchPhase::Ended : touch.Phase;
    return *this;
}

void FGTouch::checkTouchOverUI() {
    isOnVGUI.reset();
    isOnVGUI_Obj = nullptr;
    const EventSystem* const events = EventSystem::OfThisFrame();  // this very touch may have hidden the interface
    if (!events && !UITools::IsAllUIHidden())
        return;
    isOnVGUI = events && events->IsPointerOverElement(fingerId);
    if (!*isOnVGUI)
        return;
    isOnVGUI_Obj = events->Selected();
    if (isOnVGUI_Obj)
        return;
    // A touch that selected nothing belongs to the module in front, wherever the finger landed. That is taken to be the module that reaches
    // into the lower left corner of the screen.
    const PointerHit front = RayCaster::CastFirst({0, 0});
    if (front.Object && std::ranges::find(excludedUIModuleNames, front.Caster->Name()) == excludedUIModuleNames.end())
        isOnVGUI_Obj = front.Object;
}

std::string ToText(const FGTouch& touch) {
    return Format("[FGTouch] fingerId: {0}, phase: {1}, position: {2}", touch.fingerId, touch.phase, touch.position);
}
