/*
 * Checks the easing formulas against fixed numbers. Ease asks for the way from 0 to 1, so a result
 * reads directly as the share of the way that is done. The first test takes three points on the
 * way for each type in its table; the second takes both ends and values outside them. A row added
 * to the table needs a new count of rows below it.
 */
#include "client/anim/tweens/EaseManager.h"

#include <gmock/gmock.h>

#include <iterator>

namespace {

float Ease(float value, EaseType type) { return EaseManager::EasingFromType(0, 1, value, type); }
EaseType TypeOf(int number) { return static_cast<EaseType>(number); }

}  // namespace

TEST(EaseManager, ShapesTheWay) {
    struct Case {
        EaseType Type;
        float AtQuarter, AtHalf, AtThreeQuarters;
    };
    // For example, at a quarter easeInQuad is 0.25 * 0.25 = 0.0625, easeOutQuad is 1 - 0.75 * 0.75
    // = 0.4375, and easeInOutQuad is 2 * 0.0625 = 0.125. The spring, back and elastic rows leave
    // the range from 0 to 1 on the way, so the result must not be clamped. The rows for punch and
    // none equal linear.
    const Case cases[] = {
        {EaseType::easeInQuad, 0.0625f, 0.25f, 0.5625f},
        {EaseType::easeOutQuad, 0.4375f, 0.75f, 0.9375f},
        {EaseType::easeInOutQuad, 0.125f, 0.5f, 0.875f},
        {EaseType::easeInCubic, 0.015625f, 0.125f, 0.421875f},
        {EaseType::easeOutCubic, 0.578125f, 0.875f, 0.984375f},
        {EaseType::easeInOutCubic, 0.0625f, 0.5f, 0.9375f},
        {EaseType::easeInQuart, 0.00390625f, 0.0625f, 0.31640625f},
        {EaseType::easeOutQuart, 0.68359375f, 0.9375f, 0.99609375f},
        {EaseType::easeInOutQuart, 0.03125f, 0.5f, 0.96875f},
        {EaseType::easeInQuint, 0.0009765625f, 0.03125f, 0.23730469f},
        {EaseType::easeOutQuint, 0.76269531f, 0.96875f, 0.99902344f},
        {EaseType::easeInOutQuint, 0.015625f, 0.5f, 0.984375f},
        {EaseType::easeInSine, 0.07612047f, 0.29289322f, 0.61731657f},
        {EaseType::easeOutSine, 0.38268343f, 0.70710678f, 0.92387953f},
        {EaseType::easeInOutSine, 0.14644661f, 0.5f, 0.85355339f},
        {EaseType::easeInExpo, 0.00552427f, 0.03125f, 0.1767767f},
        {EaseType::easeOutExpo, 0.8232233f, 0.96875f, 0.99447573f},
        {EaseType::easeInOutExpo, 0.015625f, 0.5f, 0.984375f},
        {EaseType::easeInCirc, 0.03175416f, 0.1339746f, 0.33856217f},
        {EaseType::easeOutCirc, 0.66143783f, 0.8660254f, 0.96824584f},
        {EaseType::easeInOutCirc, 0.0669873f, 0.5f, 0.9330127f},
        {EaseType::linear, 0.25f, 0.5f, 0.75f},
        {EaseType::spring, 0.66333671f, 1.0510158f, 0.98634514f},
        {EaseType::easeInBounce, 0.02734375f, 0.234375f, 0.52734375f},
        {EaseType::easeOutBounce, 0.47265625f, 0.765625f, 0.97265625f},
        {EaseType::easeInOutBounce, 0.1171875f, 0.5f, 0.8828125f},
        {EaseType::easeInBack, -0.06413656f, -0.0876975f, 0.18259026f},
        {EaseType::easeOutBack, 0.81740974f, 1.0876975f, 1.0641366f},
        {EaseType::easeInOutBack, -0.09968184f, 0.5f, 1.0996819f},
        {EaseType::easeInElastic, -0.00552427f, -0.015625f, 0.08838835f},
        {EaseType::easeOutElastic, 0.91161165f, 1.015625f, 1.0055243f},
        {EaseType::easeInOutElastic, -0.0078125f, 0.5f, 1.0078125f},
        {EaseType::punch, 0.25f, 0.5f, 0.75f},
        {EaseType::none, 0.25f, 0.5f, 0.75f},
    };
    EXPECT_EQ(std::size(cases), 34u);
    for (const Case& test : cases) {
        const int type = static_cast<int>(test.Type);
        EXPECT_NEAR(Ease(0.25f, test.Type), test.AtQuarter, 1e-5) << type;
        EXPECT_NEAR(Ease(0.5f, test.Type), test.AtHalf, 1e-5) << type;
        EXPECT_NEAR(Ease(0.75f, test.Type), test.AtThreeQuarters, 1e-5) << type;
    }
}

TEST(EaseManager, EndsAtBothValuesButForTheExponentialTypes) {
    // The loop covers 36 numbers, two more than the table has rows, so numbers without a row must
    // run from 0 to 1 as well.
    for (int type = -1; type <= 34; ++type) {
        // Holds only while the three exponential types have neighbouring numbers.
        const bool isExponential = TypeOf(type) >= EaseType::easeInExpo && TypeOf(type) <= EaseType::easeInOutExpo;
        const float miss = isExponential ? 0.001f : 1e-6f;
        EXPECT_NEAR(Ease(0, TypeOf(type)), 0, miss) << type;
        EXPECT_NEAR(Ease(1, TypeOf(type)), 1, miss) << type;
    }
    // 2 to the power of 10 * (0 - 1) is 0.0009765625. The exponential types miss their ends by up
    // to this much, hence their wider tolerance above.
    EXPECT_EQ(Ease(0, EaseType::easeInExpo), 0.0009765625f);
    EXPECT_EQ(Ease(1, EaseType::easeOutExpo), 0.9990234375f);
    EXPECT_EQ(EaseManager::EasingFromType(10, 20, 0.5f, EaseType::easeInQuad), 12.5f);
    // A value outside 0 to 1 is clamped before the easing: 1.5 gives the end, -1 the start.
    EXPECT_EQ(EaseManager::EasingFromType(10, 20, 1.5f, EaseType::punch), 20);
    EXPECT_EQ(EaseManager::EasingFromType(10, 20, -1, EaseType::spring), 10);
}
