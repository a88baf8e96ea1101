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

// A scene with characters, in which things can be tapped. Where the player walks by joystick, it also takes drags.
class TappedScene : public SceneDollBase {
public:
    bool CanClick = true;  // false: the scene ignores taps and drags; the joystick still works

    // Lets taps on a screen of the user interface through to the scene, where they hit none of the screen's controls and
    // are in the lower left of the display: 40% of its width and 80% of its height, unless the scene has got another area
    // from SetJoyStickUIPenetrateArea. From then on, this holds for all scenes in which the player walks by joystick; in
    // other scenes, taps never go through. moduleName is the name of the object with the screen's ray caster. A call does
    // nothing while this component is inactive.
    void AddExcludeOnVGUIModuleList(const std::string& moduleName);
    // Sets the lower left area of the screen, as parts of its width and height, in which taps go through the screens
    // that were given to AddExcludeOnVGUIModuleList.
    void SetJoyStickUIPenetrateArea(float width, float height);
    // Sets a function that is called repeatedly while a finger drags, anywhere on the screen. It gets the place where
    // the drag began, in pixels.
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

    float m_fPanCheckMoveValue = 1;  // how many pixels a finger may move before its touch is a drag and no tap

private:
    static const Class<TappedScene> s_Class;

    bool IsForScene(const FGTapRecognizer& tap) const;  // whether the scene gets the tap, and not the user interface
    void OnTap(FGTapRecognizer* tap);
    void OnTouchPad(FGTouchPadRecognizer* pad);
    void OnTouchPadEnd(FGTouchPadRecognizer*) { m_TouchPadStartPos.reset(); }
    Camera* GetTapCamera();

    const bool m_HasJoystick;
    std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    float m_TapMaxDuration = 0.5f;  // seconds
    float m_TapMaxMove = 5;         // centimetres
    Ref<Camera> m_SceneCamera;      // the main camera at the first tap; chosen anew when it was destroyed
    std::shared_ptr<FGTouchPadRecognizer> m_TouchPadRecognizer;
    std::optional<Vector2> m_TouchPadStartPos;  // while a finger is down
    Callback<void(Vector2)> m_PanLeftFunc;
    float m_fJoyStickAreaWidthRate = 0.4f, m_fJoyStickAreaHeightRate = 0.8f;
};

// A TappedScene whose scripts get the name of one tapped object: the nearest in the player's home, the farthest in the guild's hall.
class TappedNameScene : public TappedScene {
public:
    Callback<void(const std::string&)> GetClickObjFun;  // called when objects are tapped, with the name of one of them
    std::string ClickObjParam;                          // the name that GetClickObjFun got last

    // Calls GetClickObjFun as after a tap on these objects, the nearest first. When the list is empty, GetClickObjFun gets the last name
    // again.
    void OnClickObjFunc(const std::vector<RayHit>& hits);

protected:
    using TappedScene::TappedScene;

    bool IsDrag(const FGAbstractGestureRecognizer&) const override { return false; }  // a tap may slide as far as m_TapMaxMove
    virtual const RayHit& Told(const std::vector<RayHit>& hits) const = 0;  // returns the hit whose object's name scripts get

private:
    static const Class<TappedNameScene> s_Class;

    void OnTapped(const std::vector<RayHit>& hits) override { OnClickObjFunc(hits); }
};
