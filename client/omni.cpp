#include "client/boot/LogoManager.h"
#include "engine/app/Options.h"
#include "engine/app/Program.h"
#include "engine/device/Screen.h"

int main(int count, char** arguments) {
    Screen::KeepSideways();
    return Program::Run(Options::ParseOrExit({arguments, arguments + count}), LogoManager::FirstScene);
}
