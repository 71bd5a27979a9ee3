// Shows how much memory the program takes, resident and virtual, and lets go of what nobody uses at the press of a
// button. Content says where there is one; at the root of a scene it stays when the next scene comes.
#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class LogSubSystem;

class MemoryDisplay final : public Component {
  QORV_TYPE(MemoryDisplay, Component)
 public:
  static constexpr float UPDATE_INTERVAL = 0.5f;  // seconds between new texts
  static constexpr int64_t MB = 1048576;

  // One value that is followed; in bytes.
  class MemVal {
   public:
    using GetMemoryHandler = int64_t (*)();
    MemVal(std::string a_label, GetMemoryHandler a_getMemory, int64_t a_yellowThreshold, int64_t a_redThreshold);

    int64_t Average() const { return m_average; }
    int64_t Current() const { return m_current; }
    int64_t Low() const { return m_low; }
    int64_t High() const { return m_high; }

    void Update(bool a_internvalUpdate);  // true: its texts, too
    void Reset();
    bool Draw(Rect a_area, const char* a_button) const;  // true: the button was pressed
    Color GetColor(int64_t a_memvalue) const;
    static std::string MemToString(int64_t a_memvalue);  // megabytes
    std::string ToString() const;

   private:
    std::string Label;
    GetMemoryHandler GetMemory;
    int64_t YellowThreshold;
    int64_t RedThreshold;
    int64_t m_count = 0;
    int64_t m_total = 0;
    int64_t m_average = 0;
    int64_t m_current = 0;
    int64_t m_low = std::numeric_limits<int64_t>::max();
    int64_t m_high = std::numeric_limits<int64_t>::min();
    std::string AverageLabel;
    std::string CurrentLabel;
    std::string LowLabel;
    std::string HighLabel;
  };

  static LogSubSystem& SubSys;

  MemoryDisplay();

  void ResetValues();
  // Drops the assets that nobody uses, and logs what that brought. Nothing while it still does so.
  static void Free();
  static Routine ReleaseAsync();

  std::string ToString() const override;
  static std::string ToString(int64_t a_resident, int64_t a_virtual);
  // "146.5 MB". From 1000 bytes below the next unit on, the number jumps: 1023 bytes are "999 B".
  static std::string ToAbbreviatedString(int64_t a_bytes, int64_t a_basis, bool a_suppressNegativeValue);

  void OnCreated() override;
  void OnFrame() override;
  void OnDebugPanel() override;
  void OnDestroyed() override;

 private:
  static bool IsReleasing;

  MemVal m_resident;
  MemVal m_virtual;
  float m_timeLeft = UPDATE_INTERVAL;
};

}  // namespace qorv
