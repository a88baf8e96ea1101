/*
 * Registers the fields of both structs under the names they are saved by: a list holds its nodes
 * in one field, and a node consists of three texts and a number.
 */
#include "client/ui/controls/JsonWindowConfigNodeMList.h"

#include "engine/object/Class.h"

const Class<JsonWindowConfigNodeM> JsonWindowConfigNodeM::s_Class("JsonWindowConfigNodeM", [](Builder<JsonWindowConfigNodeM>& c) {
    c.Saved("Name", &JsonWindowConfigNodeM::Name);
    c.Saved("Title", &JsonWindowConfigNodeM::Title);
    c.Saved("Index", &JsonWindowConfigNodeM::Index);
    c.Saved("ScriptString", &JsonWindowConfigNodeM::ScriptString);
});
const Class<JsonWindowConfigNodeMList> JsonWindowConfigNodeMList::s_Class(
    "JsonWindowConfigNodeMList",
    [](Builder<JsonWindowConfigNodeMList>& c) { c.Saved("functionNodeList", &JsonWindowConfigNodeMList::functionNodeList); });
