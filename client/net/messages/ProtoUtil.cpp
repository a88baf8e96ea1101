#include "client/net/messages/ProtoUtil.h"

#include "engine/log/Log.h"

void ProtoUtil::Tell(std::string_view what, const std::exception& error) { Log::Info(std::string(what) + error.what()); }
