/*
 * Success means only that RetransCmd was called, not that anything was confirmed.
 */
#include "client/login/steps/ProcessDataRetrans.h"

#include "client/net/Net.h"

Routine ProcessDataRetrans::Start() {
    Net::Instance().RetransCmd();
    Success = true;
    co_await NextFrame();
}
