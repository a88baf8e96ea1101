#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/battle/commands/VantorCmtBase.h"
#include "engine/object/SceneObject.h"

// A command with an effect, out of a pool of its own. Those below it say where it appears and when it goes. On a slow phone, a frame may
// be longer than the command: sparks are only seen there if the effect has some time to run out.
class VantorCmtEffect : public VantorCmtBase {
public:
    std::optional<std::string> GetPrefabName() const override;
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void OnPause(bool pause) override;
    void PreloadSync() override;

    void OnDestroyed() override;

protected:
    // At the particles' root, or at that parent. None when nobody prepared the timeline.
    PoolCtrl* BeginEffect(SceneObject* parent, bool canPause);
    PoolCtrl* Effect() const;  // none once it went back, maybe with a character on which it hung
    // It emits no more, and goes back to its pool after so many seconds.
    void EndEffect(float delaySeconds);

private:
    static const Class<VantorCmtEffect> s_Class;

    void Pause(bool pause);

    Use<SceneObject> Prefab;
    std::shared_ptr<GameObjectPool> m_kEffectPool;
    Ref<PoolCtrl> m_kEffectItem;  // while it plays
};
