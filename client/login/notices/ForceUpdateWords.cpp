/*
 * Looks up the three texts and fills the notice's pattern with the client's version as {0} and the
 * servers' lowest and highest versions as {1} and {2}; a missing text becomes empty.
 */
#include "client/login/notices/ForceUpdateWords.h"

#include "client/config/ServerListConfig.h"
#include "client/config/StringConst.h"
#include "client/framework/Client.h"
#include "engine/base/Format.h"

ForceUpdateWords::ForceUpdateWords()
    : Title(StringConst::GetText(BootTextId::ForceUpdateTitle).value_or("")),
      Text(Format(StringConst::GetText(BootTextId::ClientTooOld).value_or(""), Client::Version,
                  ServerListConfig::Instance().GetServerMinVersoin(), ServerListConfig::Instance().GetServerMaxVersoin())),
      Button(StringConst::GetText(BootTextId::GoUpdate).value_or("")) {}
