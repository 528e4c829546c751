// Texts that the user has selected in another program.
#include "platform/window/x11/selection_request.h"

#include "tests/support/on_screen.h"
#include "tests/support/other_program.h"

namespace {

struct SelectedText : OnScreen {
    // Appends, so that a text delivered twice or in pieces shows. `received` is held by reference
    // and must live until the answer has come.
    void request(std::string& received) {
        requestSelection(ZJR_GetRootDisplayInfo(), XA_PRIMARY, [this, &received](const char* text) {
            received += text;
            settle();  // as a listener may do
        });
    }
    // Ten rounds, as a text in parts needs several exchanges; settle() lets this side handle each
    // before the next.
    void letAnswer(OtherProgram& program) {
        for (int i = 0; i < 10; ++i) program.answer(), settle();
    }
};

}  // namespace

TEST_F(SelectedText, ComesInEveryForm) {
    // "Maß" has four bytes in UTF-8, so parts of 3 cut the last letter in two, and it must be put
    // together before it is used. In the old forms it is the single byte DF, and parts of 1 bring
    // three pieces.
    const struct {
        const char* name;
        const char* text;
        const char* form;
        size_t sizeOfPart;
        const char* received;
    } cases[] = {
        {"at once", "Maß", "UTF8_STRING", 100, "Maß"},
        {"in parts that end within a letter", "Maß", "UTF8_STRING", 3, "Maß"},
        {"in an old form", "Ma\xdf", "COMPOUND_TEXT", 100, "Maß"},
        {"in an old form and in parts", "Ma\xdf", "STRING", 1, "Maß"},
        {"not at all, as it is a picture", "PNG", "image/png", 100, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        OtherProgram program(c.text, c.form, c.sizeOfPart);
        std::string received;
        request(received);
        letAnswer(program);
        EXPECT_EQ(received, c.received);
    }
}

TEST_F(SelectedText, ComesToEachThatAsks) {
    OtherProgram program("text");
    std::string received[3];
    // All three ask before the first answer, so the requests are pending together, and each must
    // get the text exactly once.
    for (std::string& each : received) request(each);
    letAnswer(program);
    for (const std::string& each : received) EXPECT_EQ(each, "text");
}
