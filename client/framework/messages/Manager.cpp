/*
 * Registers Manager with Base as its base class.
 */
#include "client/framework/messages/Manager.h"

#include "engine/object/Class.h"

const Class<Manager> Manager::s_Class("Manager", [](Builder<Manager>& c) { c.Base<Base>(); });
