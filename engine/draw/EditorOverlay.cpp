/*
 * Two file-wide lists hold the marks. Adding and reading both first drop what an earlier frame
 * left, so a mark that should stay visible must be added again in every frame, before the lists
 * are read.
 */
#include "engine/draw/EditorOverlay.h"

#include "engine/draw/FrameList.h"

static FrameList<DebugLines::Line> s_Lines;
static FrameList<EditorOverlay::Sphere> s_Spheres;

void EditorOverlay::DrawLine(const Vector3& from, const Vector3& to, const Color& color) { s_Lines.Add({from, to, color}); }
void EditorOverlay::DrawSphere(const Vector3& center, float radius, const Color& color) { s_Spheres.Add({center, radius, color, true}); }
void EditorOverlay::DrawWireSphere(const Vector3& center, float radius, const Color& color) {
    s_Spheres.Add({center, radius, color, false});
}

const std::vector<DebugLines::Line>& EditorOverlay::Lines() { return s_Lines.All(); }
const std::vector<EditorOverlay::Sphere>& EditorOverlay::Spheres() { return s_Spheres.All(); }
