// An exception that carries a message of the library's catalogue. It is thrown as a pointer, and the catcher deletes
// it.
#pragma once

#include <cstdint>

#include "include/export.h"

namespace qv {

class QV_EXPORT CQVException {
public:
    CQVException() = default;
    explicit CQVException(int identifier, ...);  // the arguments of the message
    virtual ~CQVException();

    int getIdentifier() const { return identifier_; }
    const char* what() const;  // valid until the next call for any exception, also after its deletion

private:
    static constexpr int longest = 8192;
    int32_t identifier_ = 0;
    char message_[longest] = "";
};

}  // namespace qv
