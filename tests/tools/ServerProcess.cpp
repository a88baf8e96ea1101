#include "tests/tools/ServerProcess.h"

#include "tests/Folders.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>

ServerProcess::ServerProcess(const std::vector<std::string>& arguments) {
    int ends[2];
    if (pipe(ends) != 0)
        throw std::runtime_error("no pipe");
    const std::string program = BuildFolder + "/omni-server";
    std::vector<const char*> words{program.c_str()};
    for (const std::string& argument : arguments)
        words.push_back(argument.c_str());
    words.push_back(nullptr);

    m_Process = fork();
    if (m_Process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(ends[1], STDOUT_FILENO);
        close(ends[0]);
        close(ends[1]);
        execv(words[0], const_cast<char**>(words.data()));
        _exit(127);
    }
    close(ends[1]);
    FILE* output = fdopen(ends[0], "r");
    for (int port = 0; fscanf(output, "http=%d%*1[ ]", &port) == 1;)
        Ports.push_back(port);
    fclose(output);
    if (Ports.empty())
        throw std::runtime_error("omni-server does not start");
}

ServerProcess::~ServerProcess() {
    kill(m_Process, SIGKILL);
    waitpid(m_Process, nullptr, 0);
}

std::string ServerProcess::Address() const {
    return "http://127.0.0.1:" + std::to_string(Port());
}
