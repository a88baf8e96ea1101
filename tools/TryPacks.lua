-- The start of a program that tries everything in a game's packs: a list of its scenes and nothing else. The README says how.
return {Object "All packs" {TestLoadAllAssetBundle {scene_config = "", extraSceneNames = {"Meadow"}}}}
