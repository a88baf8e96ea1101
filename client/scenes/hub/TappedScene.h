#pragma once

#include "client/scenes/hub/SceneDollBase.h"
#include "engine/physics/Physics.h"
#include "engine/script/Callback.h"

#include <memory>
#include <string>
#include <vector>

class Camera;
class FGTapRecognizer;
class PlayerMoveController;

// A scene with characters whose things can be tapped. The scripts hear the names of their objects.
class TappedScene : public SceneDollBase {
public:
    Callback<void(const std::string&)> GetClickObjFun;  // who hears of taps
    std::string ClickObjParam;                          // the name that was told last

    // As if a tap had met these, the nearest first. Without any, the last name is told again.
    void OnClickObjFunc(const std::vector<RayHit>& hits);
    // Taps on this screen's empty places are no taps on the user interface, for all gestures of the game. Only while this is active.
    void AddExcludeOnVGUIModuleList(const std::string& moduleName);

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual const RayHit& Told(const std::vector<RayHit>& hits) const = 0;  // the one whose name is told, of at least one
    virtual bool IsForScene(const FGTapRecognizer& tap) const;              // and not for the user interface

    // With its doll, what hangs over it and what was to come.
    void RemovePlayer(PlayerMoveController& player, bool delayed);

private:
    static const Class<TappedScene> s_Class;

    void OnTap(FGTapRecognizer* tap);
    Camera* GetTapCamera();

    std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    float m_TapMaxDuration = 0.5f;  // seconds
    float m_TapMaxMove = 5;         // centimetres
    Ref<Camera> m_SceneCamera;      // that of the first tap, for as long as it exists
};
