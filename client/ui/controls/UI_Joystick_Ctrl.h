#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <memory>

class BoxCollider;
class FGPanRecognizer;
class Image;
template <class T> class Class;

enum class JoystickModeEnum : int {
    JME_Fix = 0,     // its base stays where it is
    JME_Free = 1,    // the base comes to the finger when a drag begins
    JME_Follow = 2,  // like JME_Free, and the base follows a finger that goes too far
};

// A joystick that is only seen while a finger drags it. It fades in until it is opaque: a translucent base needs a translucent picture. By
// itself, it reacts to drags anywhere on the screen; JoystickSteering limits it to its rectangle and makes it move the player's character:
//
//     Object "Joystick" {
//         RectTransform {AnchorMin = {0, 0}, AnchorMax = {0.4, 0.6}, SizeDelta = {0, 0}},
//         UI_Joystick_Ctrl {Image_Bg = "Base", Image_Fg = "Stick", Image_Point = "Pointer"}, JoystickSteering,
//         Object "Base" {
//             RectTransform {SizeDelta = {200, 200}}, Image,
//             Object "Pointer" {RectTransform {SizeDelta = {0, 20}, Pivot = {1, 0.5}}, Image},
//             Object "Stick" {RectTransform {SizeDelta = {90, 90}}, Image},
//         },
//     }
class UI_Joystick_Ctrl final : public Behaviour {
public:
    // Called in each frame while a finger drags the joystick, with its direction and power.
    Callback<void(Vector3, float)> OnJoystickMoveFunc;

    void SetImage(Image* bg, Image* fg, Image* point);

    // The direction in which the stick is pushed, as a unit vector: x is right, z is up. Zero in the middle, and once the finger has
    // lifted.
    const Vector3& Direction() const { return m_StickDirection; }
    float Power() const { return m_Power; }  // how far the stick is pushed, from 0 to 100; stays as it was when the finger lifts
    FGPanRecognizer* Pan() const { return m_PanRecognizer.get(); }  // null while the joystick is disabled

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<UI_Joystick_Ctrl> s_Class;

    void BindImages();
    void OnPan(FGPanRecognizer* pan);
    void OnPanEnded(FGPanRecognizer* pan);
    Vector2 FromBase(Vector2 screenPoint) const;
    void MoveBase(Vector2 way);
    void Drag(Vector2 place);
    void ShowPointer(Vector2 stick);
    void LetGo();

    JoystickModeEnum m_eMode = JoystickModeEnum::JME_Follow;
    float m_HideTime = 0.5f;
    Ref<Image> Image_Bg, Image_Fg, Image_Point;
    float m_Radium = 80;

    Ref<BoxCollider> m_AreaCollider;
    bool m_IsPressed = false;
    Vector3 m_StickDirection;
    float m_Power = 0;
    std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
};
