#include "client/framework/messages/View.h"

#include "engine/object/Class.h"

const Class<View> View::s_Class("View", [](Builder<View>& c) {
    c.Base<Base>();
    // Does nothing: scripts have no messages that they could pass.
    c.Function("OnMessage", [](View&, const ScriptValue&) {});
});
