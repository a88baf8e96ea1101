#pragma once

// Ids of texts that native code shows. BootTextId has the ids of the texts that are needed before the tables are loaded.

// Ids in the table StringConfig_Hint.
namespace HintId {

enum : int {
    WrongPassword = 1,
    LoginExpired = 9,
    NoAnswerRetryAsk = 10,
    LoggedInElsewhere = 11,
    SwitchAccountAsk = 12,
    ExitGameAsk = 13,
    ThrownOut = 15,
    WrongCode = 29,
    UsedCode = 30,
    CodeNotChecked = 31,
    ServerClosed = 32,
    NeedsActivation = 33,
    NotLetIn = 38,
    QueuePlace = 39,
    ServerFull = 40,
    VersionName = 41,
    BadRoleName = 42,
    RoleNotCreated = 43,
    LoggedOut = 45,
};

}  // namespace HintId

// Ids in the table StringConfig_Interface.
namespace InterfaceTextId {

enum : int {
    Seconds = 16,
    Minutes = 17,
    Hours = 18,
    Days = 19,
    ClearCacheAsk = 521,
};

}  // namespace InterfaceTextId
