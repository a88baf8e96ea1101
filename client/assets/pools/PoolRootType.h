#pragma once

// Says below which object a pool keeps its copies.
enum class PoolRootType : int { ACTOR = 0, SKILL = 1, OTHER = 2 };
