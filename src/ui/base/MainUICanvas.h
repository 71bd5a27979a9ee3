// The root canvas of all screens. It scales them to the display, provides the display's size in canvas units, converts
// world positions to canvas positions, and instantiates templates below its content area, which keeps clear of notches
// and rounded corners.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Canvas;
class CanvasOffset;
class ScreenRect;
class ScreenScale;

class MainUICanvas final : public Component {
  QORV_TYPE(MainUICanvas, Component)
 public:
  // Tag of the canvas's topmost layer, above screens and message boxes.
  static constexpr const char* c_tag = "MainUICanvas";

  MainUICanvas();
  ~MainUICanvas() override;

  static MainUICanvas* Instance();  // null before the canvas is created
  static bool HasInstance() { return Instance() != nullptr; }

  const Ref<ScreenRect>& OffsetTransform() const { return m_contentTransform; }
  SceneObject* FullScreenTransform() const { return &Owner(); }
  const Ref<SceneObject>& VignietteTrans() const { return m_vignietteTransform; }
  const Ref<SceneObject>& DebugTransform() const { return m_debugTransform; }
  const Ref<Canvas>& GetCanvas() const { return m_canvas; }
  const Ref<CanvasOffset>& GetCanvasOffset() const { return m_canvasOffset; }
  void SetCanvasOffset(Ref<CanvasOffset> a_offset) { m_canvasOffset = std::move(a_offset); }

  // Sizes in canvas units. The heights of the half sizes are based on the reference height, even if the display is
  // taller.
  Vector3 ScreenSize() const { return m_screenSize; }
  Vector3 HalfScreenSize() const { return m_halfScreenSize; }
  Vector3 OffsetHalfScreenSize() const { return m_offsetHalfScreenSize; }
  bool MatchingWidth() const;
  void UpdateScreenRatios();

  // Returns the position on the canvas, relative to the canvas's pivot.
  Vector3 WorldToCanvas(Vector3 a_worldPosition) const;
  // Returns the way between two such positions.
  Vector3 WorldPointsToScreenDelta(Vector3 a_start, Vector3 a_end) const;
  // Converts pixels to canvas units.
  Vector2 CorrectedScreen2DPoint(Vector2 a_point, bool a_update);
  // Moves a part of a screen by a number of pixels, even if the screen is scaled.
  void MoveByPixels(ScreenRect& a_part, Vector2 a_pixels);

  // Instantiates a template below the content area, or below the canvas itself (NotOffset), which includes the edges of
  // the display. Returns null if the template cannot be instantiated or lacks the component.
  SceneObject* LoadAndInstantiateTID(int32_t a_tid);
  template <class T>
  T* LoadAndInstantiateTID(int32_t a_tid) {
    return GetOrDestroy<T>(Place(a_tid, true));
  }
  template <class T>
  T* LoadAndInstantiateTIDNotOffset(int32_t a_tid) {
    return GetOrDestroy<T>(Place(a_tid, false));
  }

  void OnCreated() override;
  void OnDestroyed() override;

  Ref<ScreenRect> CanvasRect;
  float ScalingFactor = 1;      // canvas units per pixel
  float DynmaicScaleRange = 1;  // 1 up to the reference aspect ratio, falling to 0 on the widest displays

 private:
  SceneObject* Place(int32_t a_tid, bool a_isOffset);
  template <class T>
  static T* GetOrDestroy(SceneObject* a_object) {
    T* component = a_object ? a_object->Get<T>() : nullptr;
    if (!component) DestroyNow(a_object);
    return component;
  }

  Ref<ScreenRect> m_contentTransform;
  Ref<SceneObject> m_vignietteTransform;
  Ref<SceneObject> m_debugTransform;
  float m_excessRatio_MaxRatio = 0;

  Vector3 m_screenSize;
  Vector3 m_halfScreenSize;
  Vector3 m_offsetHalfScreenSize;
  Ref<ScreenScale> m_canvasScaler;
  Ref<Canvas> m_canvas;
  Ref<CanvasOffset> m_canvasOffset;
  float m_actualScreenRatio = 0;
  float m_refScreenRatio = 0;
};

}  // namespace qorv
