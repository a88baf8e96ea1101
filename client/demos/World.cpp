/*
 * Hands the given scale to Clock unchanged, and registers the method under the name ChangeTime.
 */
#include "client/demos/World.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

void World::ChangeTime(float scale) { Clock::SetTimeScale(scale); }

const Class<World> World::s_Class("World", [](Builder<World>& c) {
    c.Base<Behaviour>();
    c.Function("ChangeTime", &World::ChangeTime);
});
