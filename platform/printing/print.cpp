#include "platform/printing/print.h"

#include "platform/core/errors.h"

void hcPrint(double, const char*, const char*, const char*, int) {
    dqErrorMsgIdAndTxt("ZEVRA:print:NotAvailable", "Printing is not available.");
}
