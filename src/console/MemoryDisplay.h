// Shows how much resident and virtual memory the program uses. A button unloads unused assets. The content adds this
// component to scenes; on a root object, it is kept when another scene is loaded.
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
  static constexpr float UPDATE_INTERVAL = 0.5f;  // seconds between updates of the texts
  static constexpr int64_t MB = 1048576;

  // A measured value in bytes, with its average, minimum and maximum.
  class MemVal {
   public:
    using GetMemoryHandler = int64_t (*)();
    MemVal(std::string a_label, GetMemoryHandler a_getMemory, int64_t a_yellowThreshold, int64_t a_redThreshold);

    int64_t Average() const { return m_average; }
    int64_t Current() const { return m_current; }
    int64_t Low() const { return m_low; }
    int64_t High() const { return m_high; }

    void Update(bool a_internvalUpdate);  // true: also updates the texts
    void Reset();
    bool Draw(Rect a_area, const char* a_button) const;  // returns true if the button was pressed
    Color GetColor(int64_t a_memvalue) const;
    static std::string MemToString(int64_t a_memvalue);  // in megabytes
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
  // Unloads unused assets and logs how much memory this has freed. Does nothing while a previous call is in progress.
  static void Free();
  static Routine ReleaseAsync();

  std::string ToString() const override;
  static std::string ToString(int64_t a_resident, int64_t a_virtual);
  // Returns "146.5 MB", for example. The number is in thousandths of the next larger unit: 512 bytes are "500 B", and
  // 1023 bytes are "999 B".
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
