// How the values of a data type are stored, in the object dictionary and in the class object system.
#pragma once

struct TypeCode {
    enum : int { integer = 3, real = 6, pointer = 7 };
};
