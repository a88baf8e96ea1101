#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"
#include "engine/tween/Tween.h"

#include <map>
#include <memory>
#include <vector>

class DollControl;
class Manager;

// Walks dolls from point to point, straight and whatever the ground. A walk goes on when its scene is left, for as long as its doll
// is there.
class MapWalkTool : public std::enable_shared_from_this<MapWalkTool> {
public:
    float AniFadeTime = 0.12f;
    float MinTurnaroundTime = 0.2f;  // how long a turn takes; on shorter walks nobody turns
    float WalkSpeed = 8;

    static Manager* GameMgr();  // where walks run

    void AddDoll(int dollId, DollControl* doll);
    void RemoveDoll(int dollId) { DollById.erase(dollId); }
    DollControl* FindDoll(int dollId) const;  // none, and a warning, when it wasn't added or is gone

    // Along these points of the world, three numbers each, and then calls back. Another walk of the same doll ends at once, and its
    // callback never comes.
    void MovePlayer(int dollId, const std::vector<float>& path, const Callback<void()>& onFinish);

private:
    struct Walk {
        RoutineHandle Run;
        Tween::Handle Move, Turn;
    };

    Routine WalkPath(std::shared_ptr<Walk> walk, int dollId, Ref<DollControl> doll, std::vector<Vector3> waypoints,
                     Callback<void()> onFinish);

    std::map<int, std::shared_ptr<Walk>> WalkById;  // those under way
    std::map<int, Ref<DollControl>> DollById;
};
