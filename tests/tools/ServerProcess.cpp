#include "tests/tools/ServerProcess.h"

#include "tests/Folders.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <sstream>
#include <stdexcept>
#include <string_view>

ServerProcess::ServerProcess(const std::vector<std::string>& arguments) : m_Log(memfd_create("omni-server", MFD_CLOEXEC)) {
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
        dup2(m_Log, STDERR_FILENO);
        close(ends[0]);
        close(ends[1]);
        execv(words[0], const_cast<char**>(words.data()));
        _exit(127);
    }
    close(ends[1]);
    FILE* output = fdopen(ends[0], "r");
    char name[8];
    for (int port = 0; fscanf(output, "%7[a-z]=%d%*1[ ]", name, &port) == 2;) {
        if (std::string_view(name) == "game")
            GamePort = port;
        else if (std::string_view(name) == "ftp")
            FtpPort = port;
        else
            Ports.push_back(port);
    }
    fclose(output);
    if (Ports.empty())
        throw std::runtime_error("omni-server does not start: " + ReadNews());
}

ServerProcess::~ServerProcess() {
    kill(m_Process, SIGKILL);
    waitpid(m_Process, nullptr, 0);
    close(m_Log);
}

std::string ServerProcess::ReadNews() {
    std::string news(lseek(m_Log, 0, SEEK_END) - m_Read, '\0');
    m_Read += pread(m_Log, news.data(), news.size(), m_Read);
    return news;
}

std::vector<std::string> ServerProcess::Asked() {
    std::vector<std::string> paths;
    std::istringstream lines(ReadNews());
    for (std::string time, method, path, rest; lines >> time >> method >> path && std::getline(lines, rest);)
        paths.push_back(path);
    return paths;
}

std::string ServerProcess::Address() const { return "http://127.0.0.1:" + std::to_string(Port()); }
