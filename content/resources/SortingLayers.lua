-- The floors of the drawing order, lowest first: whatever stands on one covers all that stands on those before it.
return SortingLayerOrder {Names = {
    "Default",  -- scenes, and the screens of the game
    "Program",  -- what the program itself opens over them: loading, waiting, a message
}}
