#pragma once

#include "client/scenes/hub/SceneDollBase.h"
#include "engine/physics/Physics.h"
#include "engine/script/Callback.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class Camera;
class FGAbstractGestureRecognizer;
class FGTapRecognizer;
class FGTouchPadRecognizer;
class PlayerMoveController;

// A scene with characters whose things can be tapped. Where the player walks by joystick, it also hears of drags.
class TappedScene : public SceneDollBase {
public:
    bool CanClick = true;  // false: touches are ignored

    // Taps on this screen's empty places are no taps on the user interface, for all gestures of the game. Only while this is active.
    void AddExcludeOnVGUIModuleList(const std::string& moduleName);
    // The lower left part of the screen, as shares of its sides, where taps reach the scene through empty places of excluded screens.
    void SetJoyStickUIPenetrateArea(float width, float height);
    // Again and again while a finger moves, anywhere on the screen: where it began, in pixels.
    void SetPanLeftCallbackFunc(const Callback<void(Vector2)>& callback) { m_PanLeftFunc = callback; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    explicit TappedScene(bool hasJoystick) : m_HasJoystick(hasJoystick) {}

    virtual void OnTapped(const std::vector<RayHit>& hits) = 0;  // at least one, the nearest first
    // Whether the gesture's own finger has moved too far for a tap. Another finger may be on the joystick meanwhile.
    virtual bool IsDrag(const FGAbstractGestureRecognizer& gesture) const;

    // Removes a character with its doll, its name, what it says and its timers.
    void RemovePlayer(PlayerMoveController& player, bool delayed);

    float m_fPanCheckMoveValue = 1;  // so many pixels make a drag of what might be a tap

private:
    static const Class<TappedScene> s_Class;

    bool IsForScene(const FGTapRecognizer& tap) const;  // and not for the user interface
    void OnTap(FGTapRecognizer* tap);
    void OnTouchPad(FGTouchPadRecognizer* pad);
    void OnTouchPadEnd(FGTouchPadRecognizer*) { m_TouchPadStartPos.reset(); }
    Camera* GetTapCamera();

    const bool m_HasJoystick;
    std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    float m_TapMaxDuration = 0.5f;  // seconds
    float m_TapMaxMove = 5;         // centimetres
    Ref<Camera> m_SceneCamera;      // that of the first tap, for as long as it exists
    std::shared_ptr<FGTouchPadRecognizer> m_TouchPadRecognizer;
    std::optional<Vector2> m_TouchPadStartPos;  // while a finger is down
    Callback<void(Vector2)> m_PanLeftFunc;
    float m_fJoyStickAreaWidthRate = 0.4f, m_fJoyStickAreaHeightRate = 0.8f;
};

// A TappedScene whose scripts get the name of the object that was tapped.
class TappedNameScene : public TappedScene {
public:
    Callback<void(const std::string&)> GetClickObjFun;  // who hears of taps
    std::string ClickObjParam;                          // the name that was told last

    // As if a tap had met these, the nearest first. Without any, the last name is told again.
    void OnClickObjFunc(const std::vector<RayHit>& hits);

protected:
    using TappedScene::TappedScene;

    bool IsDrag(const FGAbstractGestureRecognizer&) const override { return false; }  // there is nothing to be dragged
    virtual const RayHit& Told(const std::vector<RayHit>& hits) const = 0;  // the one whose name is told, of at least one

private:
    static const Class<TappedNameScene> s_Class;

    void OnTapped(const std::vector<RayHit>& hits) override { OnClickObjFunc(hits); }
};
