// Figures that host code draws keep their window, but the window's drawing functions do nothing.
#include "figure/drawing/drawing.h"
#include "platform/window/drawing/rectangles.h"

namespace {

// Stands in for any drawing function that returns int: ignores its arguments and reports only
// whether the window's figure is still live.
template <class... Arguments>
int returnWhetherAlive(WinRec* window, Arguments...) {
    return goIsLiveObject(win_to_figure(window));
}

// Each lambda deduces the argument types from its slot, so every slot gets a stub of its exact
// signature. A slot with another result type than int does not compile here.
template <class... Slots>
void makeIdle(Slots&... slots) {
    ([]<class... Arguments>(int (*&slot)(WinRec*, Arguments...)) { slot = returnWhetherAlive<Arguments...>; }(slots),
     ...);
}

// No data, no region, no size
template <class... Slots>
void makeEmpty(Slots&... slots) {
    ([]<class Result, class... Arguments>(
         Result (*&slot)(WinRec*, Arguments...)) { slot = [](WinRec*, Arguments...) -> Result { return {}; }; }(slots),
     ...);
}

}  // namespace

// Overwrites slots of the given table in place, so it must be a table that no drawing window
// shares.
void installQV2WindowStubs(WindowMethods* methods) {
    WindowMethods& m = *methods;
    makeIdle(m.PrepareRenderEngine, m.StartDrawing, m.FinishDrawing, m.SetOffscreenDrawing, m.EnableOffscreenDrawing,
             m.BlitOffscreenBuffer);
    makeIdle(m.SetDrawMode, m.SetLineType, m.SetLineWidth, m.SetLineJoin, m.SetLineCap);
    makeIdle(m.MoveTo, m.LineTo, m.Point, m.PolyLine, m.PolyLineRP3, m.DrawPoly, m.PaintPoly, m.RenderPoly, m.FrameRect,
             m.PaintRect, m.EraseRect, m.FrameRoundRect, m.PaintRoundRect, m.FrameOval, m.PaintOval, m.PaintDot,
             m.FrameArc, m.PaintArc);
    makeIdle(m.WarpTriangle, m.WarpImage, m.WarpImageTrueColor, m.FillInterpPoly, m.DrawInterpPoly, m.TilbTib,
             m.GetImageTrueColor, m.BlitTrue32, m.GetTrueColorPixelInfo, m.FreeWinSysBitData, m.WinSysBitBlit);
    makeIdle(m.GetTextExtent, m.DrawString, m.SetWindowFont, m.SetUnadjWindowFont, m.SetTextAlignment,
             m.SetTextRotation);
    makeIdle(m.CreateCopyOfOffScreenPixMap, m.CopyPixMapToOffScreenPixMap, m.BlitOffScreenBufferNoClip,
             m.DestroyPixMap);
    makeIdle(m.SetClipRegion, m.SetControlTemplateRegion, m.DestroyClipRegion, m.RectEnclosingRegion,
             m.IntersectRegions, m.UnionRectRegion, m.UnionRegions);
    // These results are values, not a status: a stub such as StringWidth yields 0, and those that
    // return pointers yield null.
    makeEmpty(m.CreateWinSysBitData, m.CreateWinSysBitData32, m.StringHeight, m.StringCapHeight, m.StringDescent,
              m.LineSpacing, m.StringWidth, m.DrawStringIntoBitmap, m.GetClipRegion, m.CreateClipRegion,
              m.RectInRegion);
    m.MakeOffScreenBufferCurrent = nullptr;
}

// Wipes what was last drawn, since the idle functions can no longer do so. A window without window
// system data is left alone.
void clearIdleWindow(WinRec* window) {
    if (!gwr_winSysData(window)) return;
    static const WindowMethods& layer = *wm_Create();  // not the window's own functions, which are idle
    zkrect rect;
    wm_GetWindowRect(window, &rect);
    // Moves the rectangle to the window's own origin: left 100, top 200, right 500, bottom 600
    // becomes 0, 0, 400, 400.
    guiOffsetRect(&rect, -rect.left, -rect.top);
    // Called through `layer`, because the window's own EraseRect slot would draw nothing.
    layer.EraseRect(window, &rect);
    wm_Flush(window);
}
