#include "client/scenes/isle/UIIsleCtrl.h"

#include "client/assets/pools/GameObjectPool.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UIIsleCtrl::OnCreated() {
    Pointers();
    _cellScroll->OnValueChanged.Add({this, [this](Vector2) { CellScrolledAction(); }});
}

GameObjectPool& UIIsleCtrl::Pointers() {
    constexpr int ReadyFromTheStart = 2;
    constexpr auto initialize = [](SceneObject* pointer) { pointer->GetTransform().SetLocalScale({1, 1, 1}); };
    if (!_pointerPool)
        _pointerPool =
            std::make_shared<GameObjectPool>("_", _pointerPrefab.Get(), ReadyFromTheStart, initialize, false, &*_pointerParent, false);
    return *_pointerPool;
}

SceneObject* UIIsleCtrl::GetPointer() { return Pointers().Spawn({}, Quaternion::Identity); }

void UIIsleCtrl::ReleasePointer(SceneObject* pointer) { Pointers().UnSpawn(pointer); }

const Class<UIIsleCtrl> UIIsleCtrl::s_Class("UIIsleCtrl", [](Builder<UIIsleCtrl>& c) {
    c.Base<Behaviour>();
    c.Needed("_pointerParent", &UIIsleCtrl::_pointerParent);            // the parent of the pointers
    c.Needed("_pointerPrefab", &UIIsleCtrl::_pointerPrefab);            // the template of a pointer, whose first child is its arrow
    c.Needed("_cellScroll", &UIIsleCtrl::_cellScroll);                  // the list
    c.Variable("CellScrolledAction", &UIIsleCtrl::CellScrolledAction);  // called whenever the list scrolls
    c.Function("GetPointer", &UIIsleCtrl::GetPointer);                  // returns a pointer, which ReleasePointer takes back
    c.Function("ReleasePointer", &UIIsleCtrl::ReleasePointer);          // hides a pointer that GetPointer has returned
});
