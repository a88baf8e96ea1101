#include "client/boot/LogoManager.h"
#include "engine/app/Options.h"
#include "engine/app/Program.h"

int main(int count, char** arguments) {
    return Program::Run(Options::ParseOrExit({arguments, arguments + count}), LogoManager::FirstScene);
}
