// Data files, and the replacing of files.
#include "platform/core/data_files/data_files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <cstring>

#include "platform/core/core.h"
#include "platform/core/replace_file.h"
#include "tests/support/scratch_folder.h"

namespace {

namespace fs = std::filesystem;

struct DataFiles : testing::Test {
    vltContents read(const std::string& text) { return vltRead(folder.write("in", text).c_str()); }
    // Reads the literal as the value of v. A refused literal fails the test and gives null, so
    // callers can go on.
    dqArray_tag* valueOf(const std::string& literal) {
        const vltContents contents = read("v = " + literal);
        EXPECT_EQ(contents.reason, "") << literal;
        return contents.values.empty() ? nullptr : contents.values[0];
    }
    // Writes the value as v and cuts off what surrounds the literal, four characters in front and
    // two behind: from "v = [];" and its line break, eight characters in all, the two of "[]"
    // remain.
    std::string literalOf(const dqArray_tag* value) {
        EXPECT_EQ(vltWrite((folder / "out").c_str(), "v", value).failure, "");
        const std::string text = folder.read("out");
        return text.substr(strlen("v = "), text.size() - strlen("v = ;\n"));
    }
    dqCallFrame frame;
    ScratchFolder folder;
};

}  // namespace

TEST_F(DataFiles, EveryFormComesBackAsItWasWritten) {
    // The list holds values that a detour through double or plain decimal text would lose:
    // 9007199254740993 is 2^53 + 1, which no double can hold, and the NaNs carry particular bits.
    for (const char* literal : {"[0.1 -0 5e-324 1.7976931348623157e+308 Inf -Inf NaN NaN(fff0000000c0ffee)]",
                                "single([0.1 -0 NaN(7f800001) 3.4028235e+38])",
                                "int64([-9223372036854775808 9007199254740993])",
                                "uint64(18446744073709551615)",
                                "complex(int8([1 2]), int8([-3 0]))",
                                "logical([1 0])",
                                "'it''s # \xff'",
                                "char([0 10 39 255])",
                                "''",
                                "[]",
                                "{}",
                                "reshape('', 1, 0)",
                                "reshape(uint8([]), 3, 0, 2)",
                                "reshape({}, 0, 4)",
                                "reshape(fields('a', 'b'), 0, 1)",
                                "reshape({1, {}, 'a', {{2}}}, 1, 2, 2)",
                                "reshape([struct(), struct()], 2, 1)",
                                "[struct(\n  'a', {1}), struct(\n  'a', [])]",
                                "sparse(500000000, int32([0 1 1 2]), int32([7 0]), complex([1 2], [3 4]))",
                                "function('@sin', struct())",
                                "function('@(x) x + a', struct(\n  'a', 2))"})
        EXPECT_EQ(literalOf(valueOf(literal)), literal);
}

TEST_F(DataFiles, ReadsWhatScriptsWouldMean) {
    // These spellings differ from the writer's, so they are checked against the interpreter. It
    // runs the same text, and no expected values are needed for cases such as uint8([1.5 -3 300]).
    for (const std::string literal :
         {"[1 2, 3; 4 -5 6e1]", "[1 2 # one\n 3 4\n]", "['ab'; 'cd']", "[[1 2] 3; 4 5 pi]", "{1 'a'; {2} []}",
          "uint8([1.5 -3 300])", "[true false]", "reshape([1 2], [2 1])"}) {
        inRunText(("v = " + literal + ";").c_str(), "test");
        EXPECT_TRUE(dqAreMatricesEqualNanOptional(valueOf(literal), inGetVariable("v"), 1)) << literal;
    }
}

TEST_F(DataFiles, FunctionsCaptureFromTheFileAndNotFromTheWorkspace) {
    // Both names exist in the workspace with the value 100. The first function must still give the
    // 2 from its own struct, and the second must fail because its struct has no b.
    inRunText("a = 100; b = 100;", "test");
    inSetVariable("f", valueOf("function('@() a', struct('a', 2))"));
    inSetVariable("g", valueOf("function('@() b', struct())"));
    EXPECT_EQ(inEvalCmd("r = f();", 1), 0);
    EXPECT_EQ(dqFirstValue(inGetVariable("r")), 2);
    EXPECT_EQ(inEvalCmd("r = g();", 1), 1);
}

TEST_F(DataFiles, RefusesWhatIsNoLiteralOrOutOfProportion) {
    // This matrix claims 2000000000 rows but stores no element. The list below puts it in
    // brackets, asks for 10^10 elements out of none and nests 100000 braces, all of which cost far
    // more than their text if taken at their word.
    const std::string sparse = "sparse(2000000000, int32([0 0]), int32([]), [])";
    for (const std::string& literal : std::initializer_list<std::string>{
             "zeros(3)", "1:1e9", "[1 - 2]", "[1 2; 3]", "[1-2]", "'open", "reshape([], 1e5, 1e5)",
             "reshape(1, -1, -1)", "function('show(1)', struct())", "NaN(0)", "struct('a')", "complex(1, [1 2])",
             "uint8({})", "sparse(2, int32([0 1]), int32(2), 1)", "sparse(2, int32([0 2 1]), int32(0), 1)",
             "[" + sparse + "]", std::string(100'000, '{')})
        EXPECT_EQ(read("v = " + literal).failure, vltContents::Failure::badFile) << literal.substr(0, 60);
    // A folder cannot be read as a file, which is a different failure from bad contents.
    EXPECT_EQ(vltRead((folder / "").c_str()).failure, vltContents::Failure::cannotRead);
}

TEST_F(DataFiles, WritesNothingThatIsTooDeepToRead) {
    // The loop wraps the number in 999 cells, which still make the round trip. One more level is
    // refused when writing, so no file appears that the reader would reject.
    inRunText("v = 1; for k = 1:999; v = {v; 1}; end", "test");
    EXPECT_TRUE(valueOf(literalOf(inGetVariable("v"))));
    inRunText("v = {v};", "test");
    EXPECT_EQ(vltWrite((folder / "out").c_str(), "v", inGetVariable("v")).failure, "A value is nested too deeply");
}

TEST(ReplaceFile, KeepsLinksPermissionsAndAfterAFailureTheOldFile) {
    const ScratchFolder folder;
    // The result is an error code, so false means success.
    const auto put = [&](const char* name, const std::string& text) {
        return utReplaceFile((folder / name).c_str(), [&](FILE* file) { return fputs(text.c_str(), file) >= 0; });
    };
    // The link points to a file that does not exist yet. The first call has to create that file
    // and leave the link alone.
    fs::create_symlink("real", folder / "link");
    EXPECT_FALSE(put("link", "first"));
    fs::permissions(folder / "real", fs::perms(0640));
    EXPECT_FALSE(put("link", "second"));
    EXPECT_TRUE(fs::is_symlink(folder / "link"));
    EXPECT_EQ(fs::status(folder / "real").permissions(), fs::perms(0640));

    // The limit is a temporary and lasts until the end of this expression, so it covers the call
    // to put but none of the later ones. The 100 bytes exceed its 10.
    EXPECT_EQ((FileSizeLimit(10), put("link", std::string(100, 'x'))), std::errc::file_too_large);
    EXPECT_THROW(utReplaceFile((folder / "link").c_str(), [](FILE*) -> bool { throw 1; }), int);
    EXPECT_EQ(put("missing/file", ""), std::errc::no_such_file_or_directory);
    EXPECT_EQ(folder.read("real"), "second");
    // The link and its target are all there is, so the failed attempts left no temporary files
    // behind.
    EXPECT_EQ(folder.fileCount(), 2);

    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
    // The reading end is opened first and without blocking, since opening a pipe waits for the
    // other side. A pipe must be written to directly, because a file put in its place would never
    // reach the reader.
    const int reader = open((folder / "pipe").c_str(), O_RDONLY | O_NONBLOCK);
    char received[8] = "";
    EXPECT_FALSE(put("pipe", "direct"));
    EXPECT_EQ(read(reader, received, sizeof received), 6);
    close(reader);
}

// The owner reads and writes, user 33 and the group read.
struct AccessList {
    // The members follow the form in which Linux keeps access lists in extended attributes. They
    // fill 4 + 5 * 8 = 44 bytes without padding, so the struct can be handed to setxattr and
    // compared byte by byte.
    uint32_t version = 2;
    struct {
        uint16_t tag, rights;
        uint32_t user;
    } entries[5] = {{1, 6, ~0u}, {2, 4, 33}, {4, 4, ~0u}, {16, 4, ~0u}, {32, 0, ~0u}};
};

TEST(ReplaceFile, KeepsWhoIsOnTheAccessList) {
    const uid_t user = geteuid(), nobody = 65534;
    const struct {
        const char* listed;
        uid_t writer;
        int groupRights;  // -1: there is no list
    } cases[] = {
        {"file", user, 4},
        {"file", nobody, 0},  // another group gets the file, since this user is not in the old one
        {".", user, -1},      // the folder gives a list to new files
    };
    const fs::path before = fs::current_path();
    for (const auto& c : cases) {
        if (c.writer != user && user != 0) continue;  // only root can become somebody else
        const ScratchFolder folder;
        folder.write("file", "old");
        // The other user must be able to create files here too.
        fs::permissions(folder / "", fs::perms(0777));
        fs::current_path(folder / "");
        const AccessList list;
        // A list on the folder is the default for new files, while one on the file governs the
        // file itself.
        const std::string name = c.listed == std::string(".") ? "system.posix_acl_default" : "system.posix_acl_access";
        const bool hasLists = setxattr(c.listed, name.c_str(), &list, sizeof list, 0) == 0;
        EXPECT_TRUE(c.writer == user || chown("file", c.writer, 33) == 0);
        // This changes just the effective user, so root can return to its own identity two lines
        // below.
        EXPECT_EQ(seteuid(c.writer), 0);
        EXPECT_FALSE(utReplaceFile("file", [](FILE* file) { return fputs("new", file) >= 0; }));
        EXPECT_EQ(seteuid(user), 0);
        AccessList found{0, {}}, wanted;
        const ssize_t size = getxattr("file", "system.posix_acl_access", &found, sizeof found);
        // The working directory has to be left before the folder is removed at the end of the
        // round.
        fs::current_path(before);
        EXPECT_EQ(folder.read("file"), "new");
        if (!hasLists) continue;  // not every file system has them
        // Entry 2 holds the rights of the owning group. They drop to 0 when the file passes to
        // another group, which would otherwise gain access that the old group had.
        wanted.entries[2].rights = uint16_t(c.groupRights);
        EXPECT_EQ(size, c.groupRights < 0 ? -1 : ssize_t(sizeof wanted));
        EXPECT_TRUE(size < 0 || memcmp(&found, &wanted, sizeof found) == 0) << c.listed << " and user " << c.writer;
    }
}
