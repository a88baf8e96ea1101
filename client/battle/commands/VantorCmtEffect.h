#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/battle/commands/VantorCmtBase.h"
#include "engine/object/SceneObject.h"

// Base of commands with an effect, out of a pool of their own. Derived classes say where it appears and when it ends. On a slow phone,
// a frame may be longer than the command: then particles are only seen if the effect has some time to run out.
class VantorCmtEffect : public VantorCmtBase {
public:
    std::optional<std::string> GetPrefabName() const override;
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void OnPause(bool pause) override;
    void PreloadSync() override;

    void OnDestroyed() override;

protected:
    // Starts the effect at the position of this parent, or at that of the root of all effects. Null, and an error in the log, without a
    // Prefab or when the timeline wasn't preloaded.
    PoolCtrl* BeginEffect(SceneObject* parent, bool canPause);
    PoolCtrl* Effect() const;  // null once it is back in its pool, maybe with a character on which it hung
    // Stops the effect's emission, and puts the effect back into its pool after so many seconds.
    void EndEffect(float delaySeconds);

private:
    static const Class<VantorCmtEffect> s_Class;

    void Pause(bool pause);

    Use<SceneObject> Prefab;
    std::shared_ptr<GameObjectPool> m_kEffectPool;
    Ref<PoolCtrl> m_kEffectItem;  // while it plays
};
