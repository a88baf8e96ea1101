#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

#include <string>

// Once the game is up to date, asks the player in and switches it on.
class Greeting final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<Greeting> s_Class;

    Routine AskIn();
    void Enter();
    void AskToLeave();

    Ref<SceneObject> m_Game;
    std::string m_Text, m_EnterLabel, m_LeaveLabel;
    std::string m_Question, m_StayLabel, m_QuitLabel;
};
