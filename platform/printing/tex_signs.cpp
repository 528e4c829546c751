// Words that stand for one character. To add one, add an entry to the table of its kind.
#include <algorithm>
#include <cctype>

#include "platform/printing/tex_words.h"

namespace tex {
namespace {

// Holds the tables that turn a word of the markup into its character and that tell which kind of
// sign a character is, on which the spacing depends. signNamed searches the tables by word; kindOf
// goes the other way, from the character, and asks the typed characters before the tables. Both
// take the first match in the order of `groups`, so that order decides wherever a character stands
// in several tables. All of it is constant data, so the functions share no changing state.
constexpr Sign greekLetters[] = {
    {"alpha", "α"},   {"beta", "β"},  {"gamma", "γ"},      {"delta", "δ"},    {"epsilon", "ε"}, {"zeta", "ζ"},
    {"eta", "η"},     {"theta", "θ"}, {"vartheta", "ϑ"},   {"iota", "ι"},     {"kappa", "κ"},   {"lambda", "λ"},
    {"mu", "μ"},      {"nu", "ν"},    {"xi", "ξ"},         {"omicron", "ο"},  {"pi", "π"},      {"varpi", "ϖ"},
    {"rho", "ρ"},     {"sigma", "σ"}, {"varsigma", "ς"},   {"tau", "τ"},      {"upsilon", "υ"}, {"phi", "φ"},
    {"chi", "χ"},     {"psi", "ψ"},   {"omega", "ω"},      {"Gamma", "Γ"},    {"Delta", "Δ"},   {"Theta", "Θ"},
    {"Lambda", "Λ"},  {"Xi", "Ξ"},    {"Pi", "Π"},         {"Sigma", "Σ"},    {"Upsilon", "Υ"}, {"Phi", "Φ"},
    {"Psi", "Ψ"},     {"Omega", "Ω"}, {"varepsilon", "ε"}, {"varkappa", "ϰ"}, {"varrho", "ϱ"},  {"varphi", "φ"},
    {"digamma", "ϝ"},
};
// Some names are marks, such as $, % and _, which gives the mark itself a way to be written. This
// table precedes those of operators, relations and brackets in `groups`, so a character listed
// here as well as there is ordinary to kindOf.
constexpr Sign ordinarySigns[] = {
    {"ell", "ℓ"},        {"imath", "ı"},      {"jmath", "ȷ"},       {"hslash", "ℏ"},    {"beth", "ℶ"},
    {"AA", "Å"},         {"aa", "å"},         {"AE", "Æ"},          {"ae", "æ"},        {"OE", "Œ"},
    {"oe", "œ"},         {"O", "Ø"},          {"o", "ø"},           {"L", "Ł"},         {"l", "ł"},
    {"ss", "ß"},         {"i", "ı"},          {"j", "ȷ"},           {"vdots", "⋮"},     {"pounds", "£"},
    {"euro", "€"},       {"P", "¶"},          {"S", "§"},           {"dag", "†"},       {"ddag", "‡"},
    {"varnothing", "∅"}, {"lnot", "¬"},       {"nexists", "∄"},     {"top", "⊤"},       {"bot", "⊥"},
    {"triangle", "△"},   {"square", "□"},     {"Box", "□"},         {"Diamond", "◇"},   {"blacksquare", "■"},
    {"lozenge", "◊"},    {"flat", "♭"},       {"natural", "♮"},     {"sharp", "♯"},     {"checkmark", "✓"},
    {"mho", "℧"},        {"backslash", "\\"}, {"\\", "\\"},         {"vert", "|"},      {"Vert", "‖"},
    {"|", "‖"},          {"degree", "°"},     {"textdegree", "°"},  {"infty", "∞"},     {"partial", "∂"},
    {"nabla", "∇"},      {"surd", "√"},       {"angle", "∠"},       {"aleph", "ℵ"},     {"wp", "℘"},
    {"Re", "ℜ"},         {"Im", "ℑ"},         {"hbar", "ħ"},        {"prime", "′"},     {"deg", "°"},
    {"copyright", "©"},  {"clubsuit", "♣"},   {"diamondsuit", "♦"}, {"heartsuit", "♥"}, {"spadesuit", "♠"},
    {"emptyset", "∅"},   {"neg", "¬"},        {"forall", "∀"},      {"exists", "∃"},    {"slash", "/"},
    {"^", "^"},          {"_", "_"},          {"$", "$"},           {"%", "%"},         {"&", "&"},
    {"#", "#"},
};
// Several words share a character here, which does no harm as they have the same kind. The
// vertical dots are among the ordinary signs instead.
constexpr Sign dots[] = {
    {"ldots", "…"}, {"cdots", "⋯"}, {"ddots", "⋱"}, {"dots", "…"}, {"dotsc", "…"}, {"dotsb", "⋯"},
};
// †, ‡ and △ are also ordinary signs under other names, so kindOf calls them ordinary; only the
// group in which the word is found tells that an operator was meant.
constexpr Sign binaryOperators[] = {
    {"pm", "±"},
    {"mp", "∓"},
    {"times", "×"},
    {"div", "÷"},
    {"cdot", "·"},
    {"ast", "∗"},
    {"circ", "∘"},
    {"bullet", "•"},
    {"oplus", "⊕"},
    {"otimes", "⊗"},
    {"cup", "∪"},
    {"cap", "∩"},
    {"vee", "∨"},
    {"wedge", "∧"},
    {"star", "⋆"},
    {"ominus", "⊖"},
    {"oslash", "⊘"},
    {"odot", "⊙"},
    {"boxplus", "⊞"},
    {"boxtimes", "⊠"},
    {"uplus", "⊎"},
    {"sqcap", "⊓"},
    {"sqcup", "⊔"},
    {"lor", "∨"},
    {"land", "∧"},
    {"setminus", "∖"},
    {"smallsetminus", "∖"},
    {"wr", "≀"},
    {"amalg", "⨿"},
    {"diamond", "⋄"},
    {"bigcirc", "◯"},
    {"bigtriangleup", "△"},
    {"bigtriangledown", "▽"},
    {"triangleleft", "◁"},
    {"triangleright", "▷"},
    {"dagger", "†"},
    {"ddagger", "‡"},
    {"ltimes", "⋉"},
    {"rtimes", "⋊"},
};
// ⊥ is listed here as perp and among the ordinary signs as bot, and kindOf finds the latter first.
constexpr Sign relations[] = {
    {"leq", "≤"},       {"geq", "≥"},        {"neq", "≠"},        {"approx", "≈"},     {"equiv", "≡"},
    {"sim", "∼"},       {"cong", "≅"},       {"propto", "∝"},     {"ll", "≪"},         {"gg", "≫"},
    {"perp", "⊥"},      {"mid", "∣"},        {"in", "∈"},         {"ni", "∋"},         {"notin", "∉"},
    {"subset", "⊂"},    {"subseteq", "⊆"},   {"supset", "⊃"},     {"supseteq", "⊇"},   {"le", "≤"},
    {"ge", "≥"},        {"ne", "≠"},         {"simeq", "≃"},      {"lll", "⋘"},        {"ggg", "⋙"},
    {"prec", "≺"},      {"succ", "≻"},       {"preceq", "⪯"},     {"succeq", "⪰"},     {"parallel", "∥"},
    {"nparallel", "∦"}, {"nmid", "∤"},       {"asymp", "≍"},      {"doteq", "≐"},      {"models", "⊨"},
    {"vdash", "⊢"},     {"dashv", "⊣"},      {"frown", "⌢"},      {"smile", "⌣"},      {"bowtie", "⋈"},
    {"owns", "∋"},      {"subsetneq", "⊊"},  {"supsetneq", "⊋"},  {"nsubseteq", "⊈"},  {"sqsubset", "⊏"},
    {"sqsupset", "⊐"},  {"sqsubseteq", "⊑"}, {"sqsupseteq", "⊒"}, {"leqslant", "⩽"},   {"geqslant", "⩾"},
    {"lesssim", "≲"},   {"gtrsim", "≳"},     {"lessgtr", "≶"},    {"lessapprox", "⪅"}, {"gtrapprox", "⪆"},
    {"nless", "≮"},     {"ngtr", "≯"},       {"nleq", "≰"},       {"ngeq", "≱"},       {"approxeq", "≊"},
    {"triangleq", "≜"}, {"coloneqq", "≔"},   {"therefore", "∴"},  {"because", "∵"},
};
// Arrows count as relations and so get a thick space on both sides between ordinary signs, as in
// "f → g", though none within scripts.
constexpr Sign arrows[] = {
    {"leftarrow", "←"},
    {"rightarrow", "→"},
    {"uparrow", "↑"},
    {"downarrow", "↓"},
    {"leftrightarrow", "↔"},
    {"Leftarrow", "⇐"},
    {"Rightarrow", "⇒"},
    {"Leftrightarrow", "⇔"},
    {"to", "→"},
    {"gets", "←"},
    {"updownarrow", "↕"},
    {"Uparrow", "⇑"},
    {"Downarrow", "⇓"},
    {"Updownarrow", "⇕"},
    {"longleftarrow", "⟵"},
    {"longrightarrow", "⟶"},
    {"longleftrightarrow", "⟷"},
    {"Longleftarrow", "⟸"},
    {"Longrightarrow", "⟹"},
    {"Longleftrightarrow", "⟺"},
    {"iff", "⟺"},
    {"implies", "⟹"},
    {"impliedby", "⟸"},
    {"mapsto", "↦"},
    {"longmapsto", "⟼"},
    {"hookleftarrow", "↩"},
    {"hookrightarrow", "↪"},
    {"leftharpoonup", "↼"},
    {"leftharpoondown", "↽"},
    {"rightharpoonup", "⇀"},
    {"rightharpoondown", "⇁"},
    {"rightleftharpoons", "⇌"},
    {"nearrow", "↗"},
    {"searrow", "↘"},
    {"swarrow", "↙"},
    {"nwarrow", "↖"},
    {"leadsto", "⇝"},
    {"nrightarrow", "↛"},
    {"nleftarrow", "↚"},
    {"circlearrowleft", "↺"},
    {"circlearrowright", "↻"},
};
// The bars of lvert and lVert look the same on both sides, so the character alone cannot tell
// opening from closing: kindOf finds | and ‖ among the ordinary signs.
constexpr Sign openingBrackets[] = {
    {"lceil", "⌈"},  {"lfloor", "⌊"}, {"langle", "⟨"}, {"lbrace", "{"},
    {"lbrack", "["}, {"lvert", "|"},  {"lVert", "‖"},  {"{", "{"},
};
constexpr Sign closingBrackets[] = {
    {"rceil", "⌉"},  {"rfloor", "⌋"}, {"rangle", "⟩"}, {"rbrace", "}"},
    {"rbrack", "]"}, {"rvert", "|"},  {"rVert", "‖"},  {"}", "}"},
};
// The word and the typed character differ in kind: this group makes colon punctuation, while
// kindOf(":") finds a relation among the typed characters.
constexpr Sign punctuation[] = {
    {"colon", ":"},
};
constexpr Sign largeOperators[] = {
    {"sum", "∑"},    {"prod", "∏"},     {"coprod", "∐"},   {"bigcup", "⋃"},    {"bigcap", "⋂"},  {"bigsqcup", "⨆"},
    {"bigvee", "⋁"}, {"bigwedge", "⋀"}, {"bigoplus", "⨁"}, {"bigotimes", "⨂"}, {"bigodot", "⨀"}, {"biguplus", "⨄"},
};
// Of the same kind as the other large operators, but in a table of their own so that isIntegral
// can tell them apart.
constexpr Sign integrals[] = {
    {"int", "∫"},
    {"oint", "∮"},
    {"iint", "∬"},
    {"iiint", "∭"},
};

// The order matters to kindOf. Moving the ordinary signs behind the relations, for example, would
// turn ⊥ into a relation and change the space around it.
constexpr SignGroup groups[] = {
    {"Greek letters", Kind::ordinary, greekLetters},
    {"Signs", Kind::ordinary, ordinarySigns},
    {"Dots", Kind::inner, dots},
    {"Operators", Kind::binaryOperator, binaryOperators},
    {"Relations", Kind::relation, relations},
    {"Arrows", Kind::relation, arrows},
    {"Opening brackets", Kind::opening, openingBrackets},
    {"Closing brackets", Kind::closing, closingBrackets},
    {"Punctuation", Kind::punctuation, punctuation},
    {"Large operators", Kind::largeOperator, largeOperators},
    {"Integrals", Kind::largeOperator, integrals},
};

// Characters that are typed as they are
constexpr struct {
    // Each byte is one character, so only ASCII belongs here; kindOf consults this list only for
    // strings of one byte. That ! and ? are closing leaves no space before them and lets them end
    // an operand: in "n!-1" the minus remains a binary operator.
    std::string_view characters;
    Kind kind;
} typed[] = {{"+-*", Kind::binaryOperator},
             {"=<>:", Kind::relation},
             {"([", Kind::opening},
             {")]!?", Kind::closing},
             {",;", Kind::punctuation}};

}  // namespace

// The groups are static, so the span stays valid as long as the program runs.
std::span<const SignGroup> signGroups() { return groups; }

// Gives null for a word that is in none of the tables.
const Sign* signNamed(std::string_view name) {
    for (const SignGroup& group : groups)
        if (const Sign* sign = named(group.signs, name)) return sign;
    return nullptr;
}

// Expects one character in UTF-8. Whatever is found nowhere, such as an accented letter or an
// empty string, is ordinary.
Kind kindOf(std::string_view character) {
    // The cast is needed because isalnum is undefined for negative values, which the bytes of
    // UTF-8 beyond ASCII can have as char.
    if (character.size() == 1 && std::isalnum(static_cast<unsigned char>(character[0]))) return Kind::ordinary;
    // Comes before the groups so that a typed colon is a relation although the tables list it as
    // punctuation.
    for (const auto& some : typed)
        if (character.size() == 1 && some.characters.find(character[0]) != some.characters.npos) return some.kind;
    for (const SignGroup& group : groups)
        if (std::ranges::any_of(group.signs, [&](const Sign& sign) { return sign.character == character; }))
            return group.kind;
    return Kind::ordinary;
}

// Compares the character and not the word, so it also recognises an integral sign typed directly
// into the source.
bool isIntegral(std::string_view character) {
    return std::ranges::any_of(integrals, [&](const Sign& sign) { return sign.character == character; });
}

}  // namespace tex
