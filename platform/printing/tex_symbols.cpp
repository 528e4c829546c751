// Names of single characters. To add one, add an entry.
#include "platform/printing/tex_markup.h"

#include <algorithm>
#include <span>

namespace {

// Maps names to single characters, in two constant tables of the same type. The split carries
// meaning: symbolNamed looks through both tables, whereas isOperator asks only whether a character
// occurs in the second. An entry's table therefore decides whether its character counts as an
// operator. Nothing is built at run time, and the returned pointers refer to string literals,
// which last as long as the program.
struct Symbol {
    std::string_view name;
    const char* character;
};

// Names are case-sensitive: gamma and Gamma are different entries. Characters listed here are not
// operators for isOperator, not even large signs such as the sum.
constexpr Symbol symbols[] = {
    {"alpha", "α"},     {"beta", "β"},      {"gamma", "γ"},    {"delta", "δ"},    {"epsilon", "ε"},
    {"zeta", "ζ"},      {"eta", "η"},       {"theta", "θ"},    {"vartheta", "ϑ"}, {"iota", "ι"},
    {"kappa", "κ"},     {"lambda", "λ"},    {"mu", "μ"},       {"nu", "ν"},       {"xi", "ξ"},
    {"omicron", "ο"},   {"pi", "π"},        {"varpi", "ϖ"},    {"rho", "ρ"},      {"sigma", "σ"},
    {"varsigma", "ς"},  {"tau", "τ"},       {"upsilon", "υ"},  {"phi", "φ"},      {"chi", "χ"},
    {"psi", "ψ"},       {"omega", "ω"},     {"Gamma", "Γ"},    {"Delta", "Δ"},    {"Theta", "Θ"},
    {"Lambda", "Λ"},    {"Xi", "Ξ"},        {"Pi", "Π"},       {"Sigma", "Σ"},    {"Upsilon", "Υ"},
    {"Phi", "Φ"},       {"Psi", "Ψ"},       {"Omega", "Ω"},

    {"infty", "∞"},     {"partial", "∂"},   {"nabla", "∇"},    {"int", "∫"},      {"sum", "∑"},
    {"prod", "∏"},      {"surd", "√"},      {"angle", "∠"},    {"aleph", "ℵ"},    {"wp", "℘"},
    {"Re", "ℜ"},        {"Im", "ℑ"},        {"hbar", "ħ"},     {"prime", "′"},    {"deg", "°"},
    {"ldots", "…"},     {"copyright", "©"}, {"lceil", "⌈"},    {"rceil", "⌉"},    {"lfloor", "⌊"},
    {"rfloor", "⌋"},    {"langle", "⟨"},    {"rangle", "⟩"},   {"clubsuit", "♣"}, {"diamondsuit", "♦"},
    {"heartsuit", "♥"}, {"spadesuit", "♠"}, {"emptyset", "∅"}, {"neg", "¬"},      {"forall", "∀"},
    {"exists", "∃"},    {"slash", "/"},
};

// Formulas have space around these.
constexpr Symbol operators[] = {
    {"leq", "≤"},
    {"geq", "≥"},
    {"neq", "≠"},
    {"approx", "≈"},
    {"equiv", "≡"},
    {"sim", "∼"},
    {"cong", "≅"},
    {"propto", "∝"},
    {"ll", "≪"},
    {"gg", "≫"},
    {"perp", "⊥"},
    {"mid", "∣"},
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
    {"in", "∈"},
    {"ni", "∋"},
    {"notin", "∉"},
    {"subset", "⊂"},
    {"subseteq", "⊆"},
    {"supset", "⊃"},
    {"supseteq", "⊇"},
    {"cup", "∪"},
    {"cap", "∩"},
    {"vee", "∨"},
    {"wedge", "∧"},
    {"leftarrow", "←"},
    {"rightarrow", "→"},
    {"uparrow", "↑"},
    {"downarrow", "↓"},
    {"leftrightarrow", "↔"},
    {"Leftarrow", "⇐"},
    {"Rightarrow", "⇒"},
    {"Leftrightarrow", "⇔"},
    {"", "="},
    {"", "<"},
    {"", ">"},
    {"", "+"},
    {"", "−"},
};

}  // namespace

// Returns null for an unknown name. No name occurs in both tables, so the order in which they are
// searched does not affect the result.
const char* tex::symbolNamed(std::string_view name) {
    for (const std::span<const Symbol> table : {std::span<const Symbol>(symbols), std::span<const Symbol>(operators)})
        for (const Symbol& symbol : table)
            if (symbol.name == name) return symbol.character;
    return nullptr;
}

// Takes the character itself, not its name, which is why the second table also holds entries
// without a name, such as the equals sign.
bool tex::isOperator(std::string_view character) {
    // Compares the whole UTF-8 text. The minus in the table is the mathematical sign, so a plain
    // hyphen does not match.
    return std::ranges::any_of(operators, [&](const Symbol& symbol) { return symbol.character == character; });
}
