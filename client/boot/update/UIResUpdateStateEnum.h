/*
 * ChangeState maps these values to visible lines, and SetText chooses its target by them.
 */
#pragma once

// What the update screen shows.
enum class UIResUpdateStateEnum : int {
    None = 0,
    ConnectServer = 1,
    FirstRunUnzip = 2,
    VerifyFiles = 3,
    ResTryUpdate = 4,
    ResUpdating = 5,
    ForceUpdate = 6,
    CloseServer = 7,
    LoadResource = 8,
    ReviewMode = 9,
};
