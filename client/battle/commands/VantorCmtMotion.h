#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/object/SceneObject.h"

// Base of commands that move or turn the owner in each frame, and in the end set the final position or rotation.
class VantorCmtMotion : public VantorCmtBase {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;

    void OnFrame() override;

protected:
    // Places the owner for this time since the command began. When a loop plays the command again, the time goes on.
    virtual void Step(Transform& owner, float seconds) = 0;
    virtual void Finish(Transform& owner) = 0;

private:
    static const Class<VantorCmtMotion> s_Class;

    float m_ElapsedTime = 0;
};
