/*
 * Registers the class for scripts, which can create it and call GetPathFileList.
 */
#include "client/battle/VantorBattleVersion.h"

#include "engine/object/Class.h"

const Class<VantorBattleVersion> VantorBattleVersion::s_Class("VantorBattleVersion", [](Builder<VantorBattleVersion>& c) {
    c.New<>();
    c.Function("GetPathFileList", &VantorBattleVersion::GetPathFileList);
});
