#pragma once

#include <string>
#include <vector>

template <class T> class Class;

// One function that a window offers, in a JsonWindowConfigNodeMList.
struct JsonWindowConfigNodeM {
    std::string Name, Title;
    int Index = 0;
    std::string ScriptString;

private:
    static const Class<JsonWindowConfigNodeM> s_Class;
};

// A window's configuration, as it stands in JSON. The game has no such windows.
struct JsonWindowConfigNodeMList {
    std::vector<JsonWindowConfigNodeM> functionNodeList;

private:
    static const Class<JsonWindowConfigNodeMList> s_Class;
};
