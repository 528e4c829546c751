// The list of words in the documentation. To bring it up to date, run this test with UPDATE_DOCUMENTATION=1.
#include "platform/printing/tex_words.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

TEST(TexWords, AreListedInTheDocumentation) {
    constexpr const char* path = "docs/scripts.md";
    std::stringstream page;
    page << std::ifstream(path).rdbuf();
    std::string text = page.str();
    constexpr std::string_view start = "<!-- words of markup -->\n", end = "<!-- end -->";
    const size_t first = text.find(start) + start.size(), last = text.find(end, first);
    ASSERT_NE(last, text.npos);
    if (std::getenv("UPDATE_DOCUMENTATION"))
        std::ofstream(path) << text.substr(0, first) << tex::describeWords() << text.substr(last);
    else
        EXPECT_TRUE(text.substr(first, last - first) == tex::describeWords()) << "The list is out of date.";
}
