#include "client/ui/controls/UI_Joystick_Ctrl.h"

#include "client/anim/tweens/elements/uTweenAlpha.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float MinPanCm = 0.1f;
constexpr float Faint = 0.15f;  // the alpha at which each fade begins

}  // namespace

// --- Its images ---

void UI_Joystick_Ctrl::SetImage(Image* bg, Image* fg, Image* point) {
    Image_Bg = bg;
    Image_Fg = fg;
    Image_Point = point;
    BindImages();
}

void UI_Joystick_Ctrl::BindImages() {
    // The images don't take touches from what is behind them, whether they are visible or not.
    for (const Ref<Image>& image : {Image_Bg, Image_Fg, Image_Point})
        if (image)
            image->SetRaycastTarget(false);
    const RectTransform* const area = Image_Bg ? RectTransform::Of(Image_Bg->GetTransform().Parent()) : nullptr;
    if (!area)
        return;
    m_AreaCollider = GetSceneObject().GetComponent<BoxCollider>();
    if (!m_AreaCollider) {
        m_AreaCollider = GetSceneObject().AddComponent<BoxCollider>();
        m_AreaCollider->SetEnabled(false);  // the canvas lies in the middle of the scene, where characters would walk into the collider
    }
    m_AreaCollider->SetSize(area->Size());
}

void UI_Joystick_Ctrl::OnCreated() {
    BindImages();
    for (const Ref<Image>& image : {Image_Bg, Image_Fg})
        if (image)
            uTweenAlpha::Begin(image->GetSceneObject(), 0, 0, 0);
    if (Image_Point)
        Image_Point->GetSceneObject().SetActive(false);
}

// --- The finger ---

void UI_Joystick_Ctrl::OnEnabled() {
    m_PanRecognizer = std::make_shared<FGPanRecognizer>(MinPanCm);
    m_PanRecognizer->MoveIsCheckStationary = true;
    m_PanRecognizer->followsOneTouch = true;
    m_PanRecognizer->gestureRecognizedEvent.Add(this, &UI_Joystick_Ctrl::OnPan);
    m_PanRecognizer->gestureCompleteEvent.Add(this, &UI_Joystick_Ctrl::OnPanEnded);
    Fingrid::addGestureRecognizer(m_PanRecognizer);
}

void UI_Joystick_Ctrl::OnDisabled() {
    Fingrid::removeGestureRecognizer(std::exchange(m_PanRecognizer, nullptr));
    LetGo();
}

void UI_Joystick_Ctrl::OnPan(FGPanRecognizer* pan) {
    if (!m_IsPressed) {
        if (m_eMode != JoystickModeEnum::JME_Fix)
            MoveBase(FromBase(pan->startTouchLocation()));  // to where the finger landed: by now, a quick one may be far away
        for (const Ref<Image>& image : {Image_Bg, Image_Fg, Image_Point})
            uTweenAlpha::Begin(image->GetSceneObject(), Faint, 1, m_HideTime);
        m_IsPressed = true;
    }
    Drag(FromBase(pan->touchLocation()));
}

void UI_Joystick_Ctrl::OnPanEnded(FGPanRecognizer*) { LetGo(); }

void UI_Joystick_Ctrl::LetGo() {
    if (!std::exchange(m_IsPressed, false))
        return;
    m_StickDirection = {};
    Image_Fg->GetTransform().SetLocalPosition({});
    Image_Point->GetSceneObject().SetActive(false);
    // When the joystick is disabled, for instance because its screen closes, it is hidden without a fade: else it would
    // still be visible when the screen opens again.
    const bool isSeen = IsActiveAndEnabled();
    for (const Ref<Image>& image : {Image_Bg, Image_Fg})
        uTweenAlpha::Begin(image->GetSceneObject(), isSeen ? Faint : 0, 0, isSeen ? m_HideTime : 0);
}

Vector2 UI_Joystick_Ctrl::FromBase(Vector2 screenPoint) const {
    const Canvas* const canvas = Image_Bg->GetCanvas();
    return Image_Bg->GetRectTransform().ScreenToLocalPoint(screenPoint, canvas ? canvas->EventCamera() : nullptr).value_or(Vector2());
}

void UI_Joystick_Ctrl::MoveBase(Vector2 way) {
    Transform& base = Image_Bg->GetTransform();
    base.SetLocalPosition(base.LocalPosition() + way);
    if (m_AreaCollider)
        m_AreaCollider->SetCenter(m_AreaCollider->Center() + way);
}

void UI_Joystick_Ctrl::Drag(Vector2 place) {
    const float radius = std::max(m_Radium, 0.001f), beyond = place.Length() - radius;
    const Vector2 direction = place.Normalized();
    if (beyond > 0) {
        if (m_eMode == JoystickModeEnum::JME_Follow)
            MoveBase(direction * beyond);
        place = direction * radius;
    }
    Image_Fg->GetTransform().SetLocalPosition(place);
    ShowPointer(place);
    m_StickDirection = {direction.x, 0, direction.y};
    m_Power = std::min(place.Length() * 100 / radius, 100.0f);
    if (OnJoystickMoveFunc)
        OnJoystickMoveFunc(m_StickDirection, m_Power);
}

// The pointer's pivot is at its right end: hence the half turn.
void UI_Joystick_Ctrl::ShowPointer(Vector2 stick) {
    const bool isSeen = stick.x != 0 && stick.y != 0;
    Image_Point->GetSceneObject().SetActive(isSeen);
    if (!isSeen)
        return;
    RectTransform& pointer = Image_Point->GetRectTransform();
    pointer.SetSizeDelta({stick.Length(), pointer.SizeDelta().y});
    pointer.SetLocalEulerAngles({0, 0, std::atan2(stick.y, stick.x) * Math::RadiansToDegrees - 180});
}

static const Class<JoystickModeEnum> s_JoystickModes("JoystickModeEnum");

const Class<UI_Joystick_Ctrl> UI_Joystick_Ctrl::s_Class("UI_Joystick_Ctrl", [](Builder<UI_Joystick_Ctrl>& c) {
    c.Base<Behaviour>();
    c.Saved("m_eMode", &UI_Joystick_Ctrl::m_eMode);
    c.Saved("m_HideTime", &UI_Joystick_Ctrl::m_HideTime);    // how many seconds the joystick takes to fade in or out
    c.Saved("m_Radium", &UI_Joystick_Ctrl::m_Radium);        // how far the stick goes from the middle of its base
    c.Saved("Image_Bg", &UI_Joystick_Ctrl::Image_Bg);        // the base
    c.Saved("Image_Fg", &UI_Joystick_Ctrl::Image_Fg);        // the stick, a child of the base
    c.Saved("Image_Point", &UI_Joystick_Ctrl::Image_Point);  // a child of the base: a bar from its middle to the stick; pivot on the right
});
