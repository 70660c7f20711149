// The program `realm` in a process of its own, which ends as it would in a power cut.
#pragma once

#include "engine/base/text.hpp"
#include "tests/built_file.hpp"
#include "tests/child_log.hpp"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

class RealmProcess
{
public:
    // Port 0 takes any that is free. Returns when clients can come.
    explicit RealmProcess(const std::filesystem::path& folder, int wantedPort = 0)
    {
        const std::filesystem::path program = builtFile("realm");
        int output[2];
        EXPECT_EQ(pipe(output), 0);
        process_ = fork();
        if (process_ == 0) {
            dup2(output[1], STDOUT_FILENO);
            log_.takeStandardError();
            execl(program.c_str(), program.c_str(), "--port", std::to_string(wantedPort).c_str(), "--data",
                  folder.c_str(), nullptr);
            _exit(1);
        }
        close(output[1]);
        std::string line;
        for (char letter = 0; read(output[0], &letter, 1) == 1 && letter != '\n';)
            line += letter;
        close(output[0]);
        port_ = int(parseInt(line.substr(line.rfind(':') + 1)).value_or(0));
        EXPECT_NE(port_, 0) << line;
    }
    ~RealmProcess()
    {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    RealmProcess(const RealmProcess&) = delete;
    RealmProcess& operator=(const RealmProcess&) = delete;

    [[nodiscard]] int port() const { return port_; }

private:
    const ChildLog log_;
    pid_t process_;
    int port_ = 0;
};
