// All that a root canvas shows, in drawing order: what is hit and what is drawn is read off these lists. They are made
// anew when somebody looks after a change.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/screen/ScreenDrawing.h"

namespace qorv {

class SceneObject;
class Visual;

class CanvasContent {
 public:
  explicit CanvasContent(Canvas& a_root) : m_root(a_root) {}

  // All that are shown, inner ones too.
  static const std::vector<Canvas*>& Canvases();
  static CanvasContent& Of(Canvas& a_root);

  // The visuals under a display pixel, front to back, appended. With a_first only the foremost one.
  static void HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first = false);
  static const std::vector<const ScreenDrawing*>& DrawAll();

  struct Entry {
    Visual* visual;
    Matrix4x4 toCanvas;
    std::optional<Rect> clip;  // in canvas space
    float opacity;             // beside the visual's own

    const Texture* DrawnTexture() const;
  };
  // All that is shown on the display, back to front, with its root canvas.
  static std::vector<std::pair<const Canvas*, Entry>> AllEntries();

  void Collect();

 private:
  struct Hit {
    Rect box;  // in canvas space, cut to the masks
    size_t entry;
  };
  // What one canvas draws with an order of its own; in several parts where models stand between its visuals.
  struct Layer {
    int order = 0;
    uint32_t id = 0;    // of the canvas, or of the first visual of a further part
    size_t newest = 0;  // where the last part of it is
    std::vector<Entry> entries;
    std::vector<Hit> hits;
    ScreenDrawing drawing;
    bool isDrawingOld = true;
    uint32_t letterOrder = 0;
  };
  struct Ordered {
    CanvasContent* content;
    Layer* layer;
    bool isOverlaid;
    float nearness;  // among those in the world
    int sequence;
  };
  // What holds for an object and all below it.
  struct State {
    Matrix4x4 toCanvas;
    size_t layer = 0;
    float opacity = 1;
    bool takesHits = true;
    bool isTested = true;  // by the nearest canvas
    std::optional<Rect> clip;
  };

  void Add(const SceneObject& a_object, State a_state);
  void AddInner(const Canvas& a_canvas, State& a_state);
  size_t StartLayer(int a_order, uint32_t a_id);
  void AddVisual(Visual& a_visual, const State& a_state);
  void AddModels(const SceneObject& a_top, const State& a_state);
  bool IsOnDisplay() const;
  void HitLayer(const Layer& a_layer, Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first) const;
  void DrawLayer(Layer& a_layer);
  bool IsSeen(const Entry& a_entry) const;
  void DrawEntry(const Entry& a_entry, ScreenDrawing& a_drawing) const;
  static void Tint(ScreenDrawing& a_drawing, size_t a_first, Color a_tint);
  static void AddEffects(Visual& a_visual, float a_density, size_t a_count, ScreenDrawing& a_drawing);
  // Of all shown canvases, back to front.
  static const std::vector<Ordered>& AllLayers();

  Canvas& m_root;
  Matrix4x4 m_fromWorld;
  std::vector<Layer> m_layers;
  size_t m_layerCount = 0;  // those beyond it are kept for later
};

}  // namespace qorv
