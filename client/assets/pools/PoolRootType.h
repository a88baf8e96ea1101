#pragma once

// Below which object of the battle a pool keeps what it isn't using.
enum class PoolRootType : int { ACTOR = 0, SKILL = 1, OTHER = 2 };
