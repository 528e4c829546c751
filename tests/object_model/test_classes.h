// Three small classes of objects for tests, with a property of every common kind, and commands that make them:
//
//   b = testbox('Width', 2); i = testitem('Parent', b);
//
// Without a Parent they come under the root. A "testbox" and a "testitem" have the properties below; a "testplain" has
// only the common ones, and cannot be made through the dictionary.
#pragma once

#include "object_model/object_class.h"
#include "tests/support/test_host.h"

extern int TESTBOX_object, TESTITEM_object, TESTPLAIN_object;

struct TestData {
    double width = 0;             // Width: positive, factory value 1
    int style = 0;                // Style: solid 0, dashed 1, and "dots" 2, which is hidden; factory value solid
    int count = 0;                // Count
    char* label = nullptr;        // Label: factory value "none"
    Color_tag* color = nullptr;   // Color
    dqArray_tag* data = nullptr;  // Data
    NReals* points = nullptr;     // Points
    Real_point limits = {0, 1};   // Limits, with LimitsMode: manual after a set of Limits
    int limitsMode = 1;
    QCallback* changedFcn = nullptr;  // ChangedFcn
    int secret = 0;                   // Secret: hidden
    int old = 0;                      // Old: obsolete, warns "Test:Old"
    ~TestData();
};

// Starts the host at the first call, with the three commands.
TestHost& objectHost();
GObject_tag* objectOf(const std::string& expression);  // null when it is no live object
