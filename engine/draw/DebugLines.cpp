/*
 * Stores each requested line in one shared FrameList, from which OfFrame hands out the collection
 * for drawing.
 */
#include "engine/draw/DebugLines.h"

#include "engine/draw/FrameList.h"

static FrameList<DebugLines::Line> s_Lines;

void DebugLines::Draw(const Vector3& from, const Vector3& to, const Color& color) { s_Lines.Add({from, to, color}); }

const std::vector<DebugLines::Line>& DebugLines::OfFrame() { return s_Lines.All(); }
