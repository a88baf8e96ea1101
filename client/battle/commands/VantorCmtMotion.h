#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/object/SceneObject.h"

// A command that moves or turns its owner in each frame, and has the last word on where he is then.
class VantorCmtMotion : public VantorCmtBase {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;

    void OnFrame() override;

protected:
    // When it has played for so long. A second time within the same run of the timeline, it goes on from there.
    virtual void Step(Transform& owner, float seconds) = 0;
    virtual void Finish(Transform& owner) = 0;

private:
    static const Class<VantorCmtMotion> s_Class;

    float m_ElapsedTime = 0;
};
