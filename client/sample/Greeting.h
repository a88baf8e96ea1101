#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

// Once the game is up to date, asks the player in and switches it on.
class Greeting final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<Greeting> s_Class;

    Routine AskIn();
    void Enter();
    void Begin();  // once it is dark: the scripts make it light again
    void AskToLeave();

    Ref<SceneObject> m_Game;
    // Numbers of hints.
    int m_Text = 0, m_EnterLabel = 0, m_LeaveLabel = 0;
    int m_Question = 0, m_StayLabel = 0, m_QuitLabel = 0;
};
