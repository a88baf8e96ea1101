#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

#include <string>

// Asks the player in, and then switches the sample game on.
class Greeting final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<Greeting> s_Class;

    void Enter();
    void AskToLeave();

    Ref<SceneObject> m_Game;
    std::string m_Text, m_EnterLabel, m_LeaveLabel;
    std::string m_Question, m_StayLabel, m_QuitLabel;
};
