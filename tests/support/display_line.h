// A display that leads to the one of $DISPLAY over a line, which may refuse connections, or break.
#pragma once

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include <poll.h>

#include <climits>
#include <csignal>
#include <cstddef>
#include <cstdlib>
#include <string>
#include <vector>

// Puts a relay process between X clients and the display of $DISPLAY. The constructor binds a free
// display number, listens and forks; the child then copies bytes both ways between each client and
// a server connection of its own. Clients may connect to name() as soon as the constructor
// returns, since the socket listens before the fork. The child works on its copy of the faults,
// and the destructor ends it together with the connections it holds.
class DisplayLine {
public:
    struct Faults {
        int mostConnections = INT_MAX;
        int breaksDuring = 0;  // that connection, counted from 1, once it has sent so many bytes
        ssize_t bytes = 0;
    };
    explicit DisplayLine(const Faults& faults) : faults_(faults) {
        const int listener = socket(AF_UNIX, SOCK_STREAM, 0);
        // A number whose address is taken makes bind fail: with 1000 in use, the display becomes
        // :1001.
        while (!at(number_, [&](auto* address, socklen_t size) { return bind(listener, address, size) == 0; }))
            ++number_;
        listen(listener, 10);
        carrier_ = fork();
        if (carrier_ == 0) {
            // Ends the child also when the test process dies without running the destructor.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            carry(listener);
        }
        close(listener);
    }
    DisplayLine(const DisplayLine&) = delete;
    ~DisplayLine() {
        if (carrier_ <= 0) return;  // kill would end all processes
        kill(carrier_, SIGKILL);
        waitpid(carrier_, nullptr, 0);
    }
    std::string name() const { return ":" + std::to_string(number_); }

private:
    struct End {
        int descriptor, other;
        int connection;  // 0 for the server's end
    };

    // Runs the call with the address of a display. It is an abstract one, which leaves no file behind.
    template <class Call>
    static bool at(int display, const Call& call) {
        sockaddr_un address = {AF_UNIX, ""};
        // The zero byte before the name makes it abstract and counts in the length: display 99
        // gives 18 characters and a length of 19.
        const size_t length = ("/tmp/.X11-unix/X" + std::to_string(display)).copy(address.sun_path + 1, 100) + 1;
        return call(reinterpret_cast<const sockaddr*>(&address), socklen_t(offsetof(sockaddr_un, sun_path) + length));
    }

    [[noreturn]] void carry(int listener) {
        // Skips the colon, and atoi stops at a dot, so ":99.0" gives 99.
        const int target = std::atoi(std::getenv("DISPLAY") + 1);
        std::vector<End> ends = {{listener, -1, 0}};
        int connections = 0;
        ssize_t sent = 0;
        for (char data[65536];;) {
            std::vector<pollfd> waiting;
            for (const End& end : ends) waiting.push_back({end.descriptor, POLLIN, 0});
            poll(waiting.data(), waiting.size(), -1);
            // Entry i of waiting belongs to ends[i], so new pairs are added only after this loop.
            for (size_t i = 1; i < waiting.size(); ++i) {
                if (!waiting[i].revents) continue;
                const ssize_t count = read(ends[i].descriptor, data, sizeof data);
                // The piece that reaches the limit is not passed on: with 100 bytes, reads of 64
                // and 40 forward the first and exit at the second, which cuts all connections at
                // once.
                if (count > 0 && ends[i].connection == faults_.breaksDuring && faults_.breaksDuring &&
                    (sent += count) >= faults_.bytes)
                    _exit(0);
                if (count <= 0 || write(ends[i].other, data, size_t(count)) != count) {
                    // The opposite end then reads an end of file, and its own turn here shuts down
                    // this side.
                    shutdown(ends[i].other, SHUT_RDWR);
                    ends[i].descriptor = -1;  // poll leaves it out
                }
            }
            if (!waiting[0].revents) continue;
            const int client = accept(listener, nullptr, nullptr), server = socket(AF_UNIX, SOCK_STREAM, 0);
            const auto reach = [&](auto* address, socklen_t size) { return connect(server, address, size) == 0; };
            // Refused clients count too, and see their connection accepted and then closed.
            if (++connections <= faults_.mostConnections && at(target, reach)) {
                ends.push_back({client, server, connections});
                ends.push_back({server, client, 0});
            } else {
                close(client);
                close(server);
            }
        }
    }

    Faults faults_;
    int number_ = 1000;
    pid_t carrier_;
};
