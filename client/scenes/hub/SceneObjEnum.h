#pragma once

// The places of the town that the program knows. Each is an object of this name, in one of four groups below the town's
// m_SceneObjsRoot: "PF_root/PF_Arena", "AF_root/AF_Arena", "Npc_root/Npc_1", "Other_root/Other_Door".
enum class SceneObjEnum : int {
    None = 0,
    PF_Born = 1,  // where the player stands outside their home
    PF_Start = 2,
    PF_Home = 3,
    PF_Arena = 4,  // other players wander about between the places from PF_Arena to PF_Businessman
    PF_RankList = 5,
    PF_BossDoor = 6,
    PF_Island = 7,
    PF_Statue = 8,
    PF_EndlessCity = 9,
    PF_AirShip = 10,
    PF_SpecialAmuse = 11,
    PF_Institute = 12,
    PF_Businessman = 13,
    PF_AwakeWay = 14,
    AF_Arena = 15,
    AF_RankList = 16,
    AF_BossDoor = 17,
    AF_Island = 18,
    AF_EndlessCity = 19,
    AF_AirShip = 20,
    Npc_1 = 21,  // at Npc_1 to Npc_5 stand the people who live in the town
    Npc_2 = 22,
    Npc_3 = 23,
    Npc_4 = 24,
    Npc_5 = 25,
    Other_Door = 26,     // the door of the player's home
    Other_Born0 = 27,    // behind the door of the player's home: where the player appears when leaving it
    Other_BornPet = 28,  // where the player's pet waits while the player is at home
    Other_StatueAnchor = 29,
    SceneFuncObj_Num = 30,  // the number of values, with None
};
