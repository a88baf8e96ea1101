#pragma once

// Says below which object a pool keeps its copies: "ActorRoot" for ACTOR, else "SkillRoot".
enum class PoolRootType : int { ACTOR = 0, SKILL = 1, OTHER = 2 };
