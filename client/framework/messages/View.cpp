#include "client/framework/messages/View.h"

#include "engine/object/Class.h"

const Class<View> View::s_Class("View", [](Builder<View>& c) {
    c.Base<Base>();
    // Messages are no values of the scripts: what they pass reaches nobody.
    c.Function("OnMessage", [](View&, const ScriptValue&) {});
});
