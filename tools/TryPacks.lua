-- The start of a program that tries everything in a game's packs, also the scenes that are named here. docs/making-a-game.md says how.
return {Object "All packs" {
    Canvas,  -- parts of screens look for one above them
    TestLoadAllAssetBundle {scene_config = "", extraSceneNames = {
        "BattleStage", "Battlefield", "Chart", "Clearing", "DemoAdventure", "DemoBattle", "DemoCells", "DemoFountain", "DemoOrbits", "DemoPath",
        "DemoRoad", "DemoStory", "DemoWanderers", "Guild", "Home", "Isle", "Level", "Market", "Meadow", "Pond", "Town", "World",
    }},
}}
