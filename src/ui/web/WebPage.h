// Extracts the title, the text and the links of a web page, for displaying it without a browser.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qorv {

struct WebPage {
  struct Paragraph {
    std::string text;  // with line breaks between list items and table cells; without lines that contain only links
    bool isHeading = false;
  };
  struct Link {
    std::string caption;
    std::string address;  // as written in the page, so it may be relative
  };
  std::string title;
  std::vector<Paragraph> paragraphs;
  std::vector<Link> links;

  // Accepts HTML, even if it is malformed, and plain text.
  static WebPage Read(std::string_view a_html);
};

}  // namespace qorv
