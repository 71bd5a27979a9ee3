// Sends an analytics event with the time for which the details of a live event were open.
#pragma once

#include <cstdint>

#include "ui/widgets/UIOpenedTimerHelper.h"

namespace qorv {

class EventUIOpenedTimerHelper final : public UIOpenedTimerHelper {
  QORV_TYPE(EventUIOpenedTimerHelper, UIOpenedTimerHelper)
 public:
  void SetEventId(int32_t a_eventID) { m_eventId = a_eventID; }

 protected:
  void SendAnalytic(int32_t a_seconds) override;

 private:
  int32_t m_eventId = 0;
};

}  // namespace qorv
