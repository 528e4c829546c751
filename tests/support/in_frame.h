// Tests of figures in Java frames that have no window; peers work there as they do on a screen. Make the program with
// java_test(). For real input see frame_on_screen.h.
#pragma once

#include <cstdlib>

#include "include/figures.h"
#include "include/graphics_objects.h"
#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/objects/dictionary.h"
#include "tests/support/test_host.h"

// Starts with the figure f, of 400 by 300 pixels. A warning that the test does not take fails it.
class InFrame : public testing::Test {
protected:
    void SetUp() override {
        it.run("feature('JavaFrames', 1); f = figure('Position', [101 201 400 300]); drawnow");
        ASSERT_TRUE(QKV_IsJavaFrame(windowOf("f"))) << "Java is needed for these tests";
    }
    void TearDown() override {
        it.run("delete(get(0, 'Children')); drawnow; feature('JavaFrames', 0);");
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    GObject_tag* objectOf(const std::string& expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    WinRec* windowOf(const std::string& figure) { return gf_window(objectOf(figure)); }

    // The result of the object's dictionary method getPrintImage.
    HostPicture printImageOf(const std::string& object) {
        ZevraConversion* interfaces = QBInterfaceType::getType()->getZevraConversion();
        return pictureOf(it.call("getPrintImage", {interfaces->valueToArray(ggo_qbi(objectOf(object)))}));
    }
    static HostPicture pictureOf(const dqArray_tag* image) {
        HostPicture picture = {dqDims(image)[1], dqRows(image), {}};
        const auto* planes = static_cast<const uint8_t*>(dqElements(image));
        const int count = picture.width * picture.height;
        for (int i = 0; i < count; ++i) {
            const uint8_t* red = planes + i % picture.width * picture.height + i / picture.width;
            picture.pixels.push_back(red[0] << 16 | red[count] << 8 | red[2 * count]);
        }
        return picture;
    }

    TestHost& it = host();
};
