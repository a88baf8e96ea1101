/*
 * Builds the canvas, its camera and a root rectangle for a test, then hands out rectangles and an
 * event system on them. The constructor has to come first, since the other methods use Root and
 * Surface.
 */
#include "tests/ui/Screen.h"

#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"

UiTest::UiTest() {
    ClassInfo::DescribeAll();
    SceneObject* canvas = SceneObject::Create("UICanvas");
    canvas->SetLayer(Layers::UI);
    canvas->AddComponent<RectTransform>();
    Surface = canvas->AddComponent<Canvas>();
    Surface->SetMode(CanvasMode::Camera);
    Surface->SetPlaneDistance(10);
    Scaler = canvas->AddComponent<CanvasScaler>();
    Scaler->SetMatchWidthOrHeight(1);

    SceneObject* camera = SceneObject::Create("UICamera");
    camera->SetParent(canvas, false);
    // The camera shows 2 x 3.75 = 7.5 world units for 750 canvas units, 0.01 each. So 1000 canvas
    // units back are 10 world units, the plane distance set above.
    camera->GetTransform().SetLocalPosition({0, 0, -1000});
    Eye = camera->AddComponent<Camera>();
    Eye->SetCullingMask(0x120);
    Eye->SetOrthographic(true);
    Eye->SetOrthographicSize(3.75f);
    Eye->SetClearing(ClearMode::Color);
    Eye->SetBackground(Color::Black);
    Surface->SetWorldCamera(Eye);

    SceneObject* root = SceneObject::Create("GUIRoot");
    root->SetParent(canvas, false);
    Root = root->AddComponent<RectTransform>();
    Root->SetAnchors({0, 0}, {1, 1});
    // With anchors at the corners, zero offsets make Root as large as the canvas.
    Root->SetOffsetMin({});
    Root->SetOffsetMax({});
}

RectTransform& UiTest::AddRect(std::string name, Vector2 position, Vector2 size, RectTransform* parent) {
    SceneObject* object = SceneObject::Create(std::move(name));
    object->SetParent(&(parent ? parent : Root)->GetSceneObject(), false);
    RectTransform& rect = RectTransform::OfOrMake(*object);
    rect.SetAnchoredPosition(position);
    rect.SetSizeDelta(size);
    return rect;
}

EventSystem* UiTest::AddEvents() {
    Surface->GetSceneObject().AddComponent<CanvasCaster>();
    return SceneObject::Create("Events")->AddComponent<EventSystem>();
}
