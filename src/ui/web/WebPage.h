// What a player can read of a web page: its title, its text, and where its links lead.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qorv {

struct WebPage {
  struct Link {
    std::string caption;
    std::string address;  // as the page has it, so it may be relative
  };
  std::string title;
  std::string text;  // one line for each paragraph, heading and item
  std::vector<Link> links;

  // Takes HTML, also a damaged one, and plain text.
  static WebPage Read(std::string_view a_html);
};

}  // namespace qorv
