// The host program inside a test: it starts once, runs script text, takes posted input, and exposes the results.
//
//   TestHost& it = host();
//   it.run("f = figure; h = line([0 1], [0 1]);");
//   EXPECT_EQ(it.value("get(h, 'LineStyle')"), "'-'");
//   EXPECT_EQ(it.errorOf("get(1e9)").identifier, "ZEVRA:...");
//   it.run("post(f, 'key', 'a'); drawnow");
//
// Link test_host (tests/support); it brings the host program and the graphics library.
#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>
#include <vector>

#include "platform/core/core.h"

struct HostError {
    std::string identifier, text;  // both empty when there was no error
    bool operator==(const HostError&) const = default;
};
std::ostream& operator<<(std::ostream& out, const HostError& error);

struct HostPicture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;     // 0x00RRGGBB, row by row
    uint32_t at(int x, int y) const;  // from the top left corner
    int count(uint32_t color) const;
    HostPicture part(int x, int y, int width, int height) const;
    // One character a pixel, rows ended by '\n'; other colours are '?'.
    std::string drawnWith(std::initializer_list<std::pair<uint32_t, char>> characters) const;
};

class TestHost {
public:
    // Runs statements. An error fails the test.
    void run(const std::string& script);
    HostError errorOf(const std::string& script);
    std::string printed(const std::string& script);  // what they print; an error fails the test

    // The value of an expression as a script would write it: "[1 0 0]", "'on'", "{1 'a'}".
    std::string value(const std::string& expression);
    double number(const std::string& expression);       // NaN if it is not a number
    dqArray_tag* array(const std::string& expression);  // valid until the test ends

    // Calls a command or function with host arrays.
    dqArray_tag* call(const char* name, std::initializer_list<dqArray_tag*> arguments, int outputs = 1);

    // Records the dictionary events of an object from now on: those of its class, the tree's, and its property sets as
    // "set Name". takeEvents returns the events since the last call, in order.
    void watch(const std::string& object);
    std::vector<std::string> takeEvents();

    HostPicture pixels(const std::string& figure);  // an expression that gives the figure
    std::vector<HostError> takeWarnings();          // since the last call; they are not printed

private:
    HostError runQuietly(const std::string& script, std::string* printed);
};

TestHost& host();
