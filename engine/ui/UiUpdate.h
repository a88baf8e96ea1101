#pragma once

class Graphic;
class LayoutGroup;

// Brings the user interface up to date: canvases follow the screen, then all layout that is marked is done, then all meshes.
// Runs in phase 14 of a frame (see MainLoop.cpp); callers that need places and sizes earlier run it themselves. Costs next to
// nothing when nothing was marked.
class UiUpdate {
public:
    // Updates layouts and canvases now, and not only at the end of the frame: new sizes can then be read at once.
    static void Run();
    // Only sizes and places.
    static void RunLayout();

private:
    friend class Graphic;
    friend class LayoutGroup;

    static void Add(LayoutGroup& group);
    static void Add(Graphic& graphic);
};
