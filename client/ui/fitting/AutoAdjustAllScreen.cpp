#include "client/ui/fitting/AutoAdjustAllScreen.h"

const Class<AutoAdjustAllScreen> AutoAdjustAllScreen::s_Class("AutoAdjustAllScreen", [](Builder<AutoAdjustAllScreen>& c) {
    c.Base<Behaviour>();
    c.Saved("Align", &AutoAdjustAllScreen::Align);
});
const Class<AllScreenAlignment> s_AlignmentClass("AllScreenAlignment", [](Builder<AllScreenAlignment>& c) {
    c.Value("NONE", AllScreenAlignment::NONE);
    c.Value("LEFT", AllScreenAlignment::LEFT);
    c.Value("RIGHT", AllScreenAlignment::RIGHT);
    c.Value("LEFT_AND_RIGHT", AllScreenAlignment::LEFT_AND_RIGHT);
});
