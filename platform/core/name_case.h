// Names in any case. Only ASCII letters have one here, in every locale: the functions of the C library follow the
// program's, and "I" is not the capital of "i" in a Turkish one.
#pragma once

#include <string>
#include <string_view>

constexpr char smallLetter(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
constexpr char capitalLetter(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

std::string foldName(std::string_view name);  // in lower case
bool sameName(std::string_view a, std::string_view b);
bool nameStartsWith(std::string_view name, std::string_view start);
int compareNames(std::string_view a, std::string_view b);  // for sorting: below, equal to or above 0
