#pragma once

#include "engine/model/AnimatorController.h"
#include "engine/model/ClipPlayer.h"

#include <string>
#include <string_view>
#include <vector>

// What an Animator is doing when its CurrentState is asked for.
struct AnimatorStateInfo {
    std::string Name;
    float Length = 0;          // seconds
    float NormalizedTime = 1;  // in lengths of the clip: from 1 on, it has been played once

    bool IsName(std::string_view name) const { return Name == name; }

    static const Class<AnimatorStateInfo> s_Class;
};

// Moves its object by a state machine: scripts set switches, and the controller says which state follows, at most one a
// frame. Starts again from the first state, with its switches reset, when its object becomes inactive, but not when
// only the component is disabled.
class Animator : public ClipPlayer {
public:
    AnimatorController* Controller() const { return m_Controller.Get(); }
    // Starts from the first state of the new controller, also when it is the same one.
    void SetController(AnimatorController* controller);

    float Speed = 1;  // a factor for the speed of the clips

    // Whether the switch of this name is on. A switch that the controller doesn't have is always off, and its first use after
    // each start logs a warning.
    bool GetBool(std::string_view name);
    void SetBool(std::string_view name, bool on);  // turns the switch of this name on or off

    // There is one layer, 0. Without a controller, the state's name is empty.
    AnimatorStateInfo CurrentState(int layer = 0) const;

    void OnDisabled() override;

protected:
    void Advance(float deltaTime) override;

private:
    static const Class<Animator> s_Class;

    struct Switch {
        std::string Name;
        bool IsOn, IsKnown;
    };

    void BeginAnew();
    void Enter(int state);
    Switch& FindSwitch(std::string_view name);
    bool IsDue(const AnimatorTransition& transition);
    void ShowMoment();

    Use<AnimatorController> m_Controller;
    std::vector<Switch> m_Switches;
    int m_State = 0;
    double m_Time = 0;
    int m_EnteredIn = 0;  // frame
    ModelPose::Part m_Part;
};
