// The record that callers hold for a window, and its method table. The record's contents are private to platform/
// (window_state.h).
#pragma once

#include "platform/window/window_types.h"

class dqFont;
struct DeviceFont;

WinRec* wr_Create();       // default drawing state, no window yet
void wr_Destroy(WinRec*);  // frees the record; deferred while a hook of this window is running
int gwr_ObjectClass(WinRec*);
void swr_ObjectClass(WinRec*, int);
void* gwr_winClsData(WinRec*);  // the owner's record
void swr_winClsData(WinRec*, void*);
WinSysData* gwr_winSysData(WinRec*);  // null: no window
void swr_winSysData(WinRec*, WinSysData*);
WindowMethods* gwr_Methods(WinRec*);
void swr_Methods(WinRec*, WindowMethods*);  // borrowed
GraphicsContextObject* gwr_GraphicsContextObject(WinRec*);
void swr_GraphicsContextObject(WinRec*, GraphicsContextObject*);
void swr_DrawingAreaObject(WinRec*, void*);  // kept and cleared, otherwise unused

// Keeps a record allocated while code runs that may destroy it. Calls for a destroyed window have no visible effect.
class WindowUse {
public:
    explicit WindowUse(WinRec*);  // null does nothing
    ~WindowUse();
    WindowUse(const WindowUse&) = delete;
    WindowUse& operator=(const WindowUse&) = delete;
    bool destroyed() const;

private:
    WinRec* window_;
};

// A plain global. Cleared when its window is destroyed; a destroyed window counts as null.
void set_current_Window(WinRec*);
WinRec* get_current_Window();

WindowMethods* wm_Create();  // filled with the layer's functions, no hooks
void wm_Destroy(WindowMethods*);

// One per figure window, made by create_figure_window. The base class is that of the built-in targets.
class GraphicsContextObject {
public:
    virtual ~GraphicsContextObject();
    virtual void releaseEngineWindow();               // the engine must release the window
    virtual bool needsControlTemplate();              // false for the built-in targets
    virtual void setRenderEngine(RenderEngine_tag*);  // null when the engine is removed
    virtual void engineInstalled(RenderEngine_tag*);  // reports a new OpenGL engine
    virtual void setSoftwareDrawing(int on);          // built-in engines call it with 1; no effect
};

template <class... A>
using DrawFn = int (*)(WinRec*, A...);  // drawing slots return 1

// Function pointers that a window's owner may overwrite one by one. Each drawing slot belongs to the function of
// the same name with wm_ in front, which calls through it.
struct WindowMethods {
    // Updates
    DrawFn<> StartDrawing, FinishDrawing, BlitOffscreenBuffer, PrepareRenderEngine;
    DrawFn<bool> EnableOffscreenDrawing, SetOffscreenDrawing;
    DrawFn<ClipRegion*> SetControlTemplateRegion;

    // Drawing state
    DrawFn<int, const Color_tag*> SetDrawMode;
    DrawFn<int> SetLineType, SetLineJoin;
    DrawFn<double> SetLineWidth;

    // Lines and shapes
    DrawFn<int, int> MoveTo, LineTo, Point;
    DrawFn<const Polygon2*> PolyLine, DrawPoly;
    DrawFn<const Real_point3*, int> PolyLineRP3;
    DrawFn<const Polygon2*, const double*, Colortable_tag*> PaintPoly;
    DrawFn<const zkrect*> FrameRect, PaintRect, EraseRect, FrameOval, PaintOval;
    DrawFn<const zkrect*, int, int> FrameRoundRect, PaintRoundRect;

    // Shaded polygons, images, bitmaps
    DrawFn<const Polygon2*, const double*, Colortable_tag*> FillInterpPoly, DrawInterpPoly;
    DrawFn<const Polygon2*, Colortable_tag*, unsigned, unsigned, const double*, const int32_t*> WarpTriangle;
    DrawFn<const Spoint2*, int, int, const void*, int, int, int, Colortable_tag*, const Real_rect*> WarpImage;
    DrawFn<const Spoint2*, const Real_rect*, Colortable_tag*, const void*, int, int, int, int, int> WarpImageTrueColor;
    DrawFn<const zkrect*, uint8_t*> GetImageTrueColor;
    DrawFn<const zkrect*, const uint32_t*> BlitTrue32;
    DrawFn<_TrueColorPixelInfo_tag*> GetTrueColorPixelInfo;
    WinSysBitData* (*CreateWinSysBitData)(WinRec*, const uint32_t*, int, int, Colortable_tag*);
    WinSysBitData* (*CreateWinSysBitData32)(WinRec*, const zkrect*, const uint32_t*, bool);
    DrawFn<const zkrect*, WinSysBitData*> WinSysBitBlit;
    DrawFn<WinSysBitData*> FreeWinSysBitData;

    // Clip regions
    ClipRegion* (*CreateClipRegion)(WinRec*);
    DrawFn<ClipRegion*> DestroyClipRegion;
    DrawFn<const zkrect*, ClipRegion*> UnionRectRegion;
    DrawFn<const ClipRegion*, ClipRegion*> UnionRegions, IntersectRegions;
    DrawFn<const ClipRegion*, zkrect*> RectEnclosingRegion;
    DrawFn<const zkrect*, const ClipRegion*> RectInRegion;
    DrawFn<const ClipRegion*> SetClipRegion;
    const ClipRegion* (*GetClipRegion)(WinRec*);

    // Text
    DrawFn<dqFont*> SetWindowFont;
    DrawFn<DeviceFont*> SetUnadjWindowFont;
    DrawFn<int, int> SetTextAlignment;
    DrawFn<int> SetTextRotation;
    DrawFn<const char*> StringWidth, DrawString;
    DrawFn<> StringHeight, StringDescent, StringCapHeight, LineSpacing;
    DrawFn<const char*, zkrect*> GetTextExtent;
    Bump_tag* (*DrawStringIntoBitmap)(WinRec*, const char*, int);

    // Nobody calls these; they are here so that they can be stubbed with the others.
    DrawFn<> PaintArc, FrameArc, RenderPoly, PaintDot, TilbTib, SetLineCap, CreateCopyOfOffScreenPixMap,
        CopyPixMapToOffScreenPixMap, BlitOffScreenBufferNoClip, DestroyPixMap, MakeOffScreenBufferCurrent;

    // Event accessors; null: read from the event record
    int (*get_event_type)(WinRec*, UI_EventRecord*);
    ::Point (*get_event_point)(WinRec*, UI_EventRecord*);
    int (*get_event_char)(WinRec*, UI_EventRecord*);
    long (*get_event_time)(WinRec*, UI_EventRecord*);
    int (*get_event_shift_key)(WinRec*, UI_EventRecord*);
    int (*get_event_select_type)(WinRec*, UI_EventRecord*);
    int (*get_event_scrollcount)(WinRec*, UI_EventRecord*);
    int (*get_event_scrollamount)(WinRec*, UI_EventRecord*);
    UI_EventRecord* (*copy_event)(WinRec*, UI_EventRecord*);
    bool (*is_popup_trigger)(WinRec*, UI_EventRecord*);

    // Hooks; null: not called
    bool (*preExpose)(WinRec*);  // false: the window's owner was deleted, so stop
    void (*expose)(WinRec*);
    void (*resize)(WinRec*);  // only through wm_ResizeFcn
    void (*resizeWithRects)(WinRec*, const zkrect* window, const zkrect* outer, const zkrect* drawable,
                            bool sizeChanged);
    void (*figureMoved)(WinRec*, const zkrect* window, const zkrect* outer, const zkrect* drawable);
    int (*getPositionMode)(WinRec*);  // 0 inner, 1 outer rectangle is the one to keep
    void (*keyDown)(WinRec*, UI_EventRecord*);
    void (*keyUp)(WinRec*, UI_EventRecord*);
    void (*buttonDown)(WinRec*, UI_EventRecord*);
    void (*buttonUp)(WinRec*, UI_EventRecord*);
    void (*buttonMotion)(WinRec*, UI_EventRecord*);
    void (*scrollWheel)(WinRec*, UI_EventRecord*);
    void (*windowStyle)(WinRec*, int style);  // the window system changed the style
    int (*closeWindow)(WinRec*);
    int (*accelerator)(WinRec*, int character);
    void (*prepareRenderEngine)(WinRec*);
    void (*hideWindow)(WinRec*);
    void (*activated)(WinRec*);
    void (*deactivated)(WinRec*);
    void (*getDrawableRect)(WinRec*, zkrect*);  // null: the whole target; not called while a target is pushed
};
