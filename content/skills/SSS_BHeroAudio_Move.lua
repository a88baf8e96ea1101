-- The player's own steps. The client plays this by its name while the player walks.
return Object "SSS_BHeroAudio_Move" {
    VantorCmtTimeLineCtrl {Length = 20, IsLoop = true, LoopStart = 0, LoopEnd = 19},
    Object "Left" {VantorCmtAudio {Audio = "se/Step", End = 0.3}},
    Object "Right" {VantorCmtAudio {Audio = "se/Step", Start = 0.333, End = 0.6}},
}
