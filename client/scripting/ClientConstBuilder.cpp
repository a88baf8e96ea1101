/*
 * Builds the text of a script with one assignment for each flag, which LuaManager runs before
 * "Main.lua". Most flags are fixed, and the others depend on answers from DebugConfig at the time
 * of the call. GM_GAMECLIENT is written either way and is true only for an answer of exactly 1.
 */
#include "client/scripting/ClientConstBuilder.h"

#include "client/config/DebugConfig.h"
#include "engine/log/Log.h"

std::string ClientConstBuilder::SetClientConst() {
    std::string flags;
    // Each call appends one line: set("GAMECLIENT_WINDOWS", false) adds "GAMECLIENT_WINDOWS =
    // false" and a line break.
    const auto set = [&flags](const char* name, bool value = true) { flags += std::string(name) + (value ? " = true\n" : " = false\n"); };
    set("MODULE_GAMECLIENT");
    set("ENABLE_MULITYLANGUAGE");
    set("ENABLE_MULITYLANGUAGE_NEW");
    set("USE_NEW_CHANNEL");
    set("USE_NEW_REIVEW_MODE");
    set("USE_REIVEW_2D3DUI_COEXIST_MODE");
    set("GM_GAMECLIENT", DebugConfig::Ask(&DebugConfig::GMViewFlag) == 1);
    // INTERNAL_PAY and GAMECENTER_OPEN are left out instead of set to false, for scripts that only check whether they exist.
    if (DebugConfig::Ask(&DebugConfig::IsOpenInternalPay))
        set("INTERNAL_PAY");
    set("GAMECLIENT_OVERSEA");
    set("OVERSEA_NEW");
    set("GAMECENTER_NEWCLIENTMARK");
    if (DebugConfig::Ask(&DebugConfig::IsGiftCenterActivityOpen))
        set("GAMECENTER_OPEN");
    set("GAMECLIENT_WINDOWS", false);
    set("VERSION_2_0_0_OR_NEWER");
    set("VERSION_2_0_1_OR_NEWER");
    Log::Info("Current Version: VERSION_2_0_1_OR_NEWER");
    return flags;
}
