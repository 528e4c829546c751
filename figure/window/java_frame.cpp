#include "figure/window/java_frame.h"

bool QKV_IsJavaFrame(WinRec*) { return false; }

void* QKV_CreatePeerWindow(WinRec*) {
    dqErrorMsgIdAndTxt("ZEVRA:Figure:CreatePeerWindow", "Creation of Java Peer for Figure window failed");
}
