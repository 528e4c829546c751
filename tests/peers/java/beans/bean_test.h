// Starts with the class "sample" registered for src/zevratest/Sample.java, and b as one object of it.
#pragma once

#include "peers/java/beans/bean_object.h"
#include "tests/support/test_host.h"

class Beans : public testing::Test {
protected:
    void SetUp() override { it.run("hregister('sample', 'bean', 'zevratest.Sample'); b = hcreate('sample');"); }
    // Clearing j and calling drawnow frees wrappers. Objects go before their class, which cannot
    // be cleared while they exist.
    void TearDown() override {
        it.run("j = []; drawnow; delete(get(0, 'Children')); hregister('sample', 'clear');");
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    // Takes a script expression for the handle, such as "b". The result is null once the object is
    // gone, which tests use to check lifetimes.
    BeanObject* bean(const std::string& handle) {
        return qv::beans::asBean(static_cast<GObject_tag*>(handle2pointer(it.number(handle))));
    }
    static HostError beanError(const std::string& id, const std::string& text) { return {"ZEVRA:qv:bean:" + id, text}; }
    static HostError javaError(const std::string& text) { return {"ZEVRA:Java:Exception", text}; }

    TestHost& it = host();
};
