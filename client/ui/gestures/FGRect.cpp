/*
 * Scales rectangles to real pixels once, when they are made, and tests points against the result.
 * A rectangle therefore doesn't follow later changes of runtimeScaleModifier.
 */
#include "client/ui/gestures/FGRect.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/picture/Picture.h"

// With a scale of (2, 3), the arguments 10, 10, 50, 20 become 20, 30, 100, 60.
FGRect::FGRect(float x, float y, float width, float height) {
    const Vector2 scale = Fingrid::instance().runtimeScaleModifier();
    this->x = x * scale.x;
    this->y = y * scale.y;
    this->width = width * scale.x;
    this->height = height * scale.y;
}

// The center is in design units, too: the corner is computed first and scaled afterwards.
FGRect::FGRect(float width, float height, Vector2 center) : FGRect(center.x - width * 0.5f, center.y - height * 0.5f, width, height) {}

FGRect FGRect::InPixels(float x, float y, float width, float height) {
    // The constructors scale, so this starts from zeros, which no scale changes, and then sets the
    // fields directly.
    FGRect rect(0, 0, 0, 0);
    rect.x = x;
    rect.y = y;
    rect.width = width;
    rect.height = height;
    return rect;
}

FGRect FGRect::Anywhere() { return InPixels(0, 0, Picture::MaxSize, Picture::MaxSize); }

bool FGRect::contains(Vector2 point) const { return x <= point.x && point.x <= xMax() && y <= point.y && point.y <= yMax(); }

// The rectangle is in pixels already, so only the expansion is scaled: with a scale of 2,
// expanding by 10 turns x = 100 and width = 50 into 80 and 90.
FGRect FGRect::copyWithExpansion(float xExpansion, float yExpansion) const {
    const Vector2 scale = Fingrid::instance().runtimeScaleModifier();
    const float ex = xExpansion * scale.x, ey = yExpansion * scale.y;
    FGRect copy = *this;
    copy.x = x - ex;
    copy.y = y - ey;
    copy.width = width + 2 * ex;
    copy.height = height + 2 * ey;
    return copy;
}

std::string ToText(const FGRect& rect) {
    return Format("FGRect: x: {0}, xMax: {1}, y: {2}, yMax: {3}, width: {4}, height: {5}, center: {6}", rect.x, rect.xMax(), rect.y,
                  rect.yMax(), rect.width, rect.height, rect.center());
}
