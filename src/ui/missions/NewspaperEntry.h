// A piece of news in the newspaper. Each kind finds its news in the player's data and leads to the screen that has
// more.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class NewspaperEntry : public Component {
  QORV_TYPE(NewspaperEntry, Component)
 public:
  ~NewspaperEntry() override;

  // Fills it. False when there is nothing to tell.
  virtual bool Init() = 0;
  virtual void OnClicked() = 0;

  std::function<void(const std::string& a_source)> ClosePanel;
  // Its news may be over.
  std::function<void(NewspaperEntry* a_entry)> RefreshPanel;

 protected:
  NewspaperEntry();
};

}  // namespace qorv
