-- The layers of the drawing order, lowest first: whatever is in one covers all that is in those before it.
return SortingLayerOrder {Names = {
    "Default",  -- scenes, and the screens of the game
    "Program",  -- screens that lie over all others: loading, waiting, a message
}}
