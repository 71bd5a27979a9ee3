#include "store/catalog/ImageCache.h"

#include <deque>
#include <map>
#include <set>

#include "engine/net/Transfers.h"
#include "engine/net/Url.h"
#include "engine/view/PictureFile.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "store/catalog/Item.h"

namespace qorv {
namespace {

constexpr const char* c_queueRoutine = "Helper.ProcessQueue";

struct ImageData {
  std::string Name;
  std::string ImagePath;
  bool PreferLocalAsset = false;
  ImageCache::Callback Callback;
};

struct State {
  std::map<std::string, Ref<Texture>> m_localImages;
  std::deque<ImageData> imageQueue;
  bool m_queueProcessorRunning = false;
};
State& The() {
  static auto& s_state = *new State;
  return s_state;
}

std::string Folder() {
  return OS::GetStableFilesDirectory() + "/ImageCache";
}
std::string FilePath(const std::string& a_name) {
  return Folder() + "/" + EscapeUrl(a_name) + ".png";
}

// Saves the image in the background, because the main thread must not wait for the disk. Errors are only logged: the
// image can also be shown if it cannot be saved.
void KeepCopy(const ImageData& a_image, const Texture& a_texture, const std::string& a_file) {
  const std::string png = PictureFile::IsPng(a_file) ? a_file : a_texture.ToPng();
  Transfers::RunOnDiskThread([folder = Folder(), path = FilePath(a_image.Name), png] {
    Guarded(nullptr, "caching a store image", [&] {
      Files::MakeFolders(folder);
      Files::Replace(path, png);
    });
  });
}

Routine LoadFromWeb(const ImageData& a_image, Ref<Texture>& a_texture) {
  QVWWWOptions options;
  const std::string file = FilePath(a_image.Name);
  if (Files::Exists(file)) {
    const DateTime changed = Files::LastModified(file);
    // If the file was written while the clock was ahead, this header would prevent updates.
    if (changed <= Clock::Utc()) options.headers["If-Modified-Since"] = changed.ToText(DateTime::c_rfc1123);
  }
  const Ref<QVWWW::Request> request = QVWWW::RequestContents(a_image.ImagePath, std::nullopt, std::move(options));
  co_await request;
  if (request->Status() == QVWWW::Status::Success) a_texture = request->texture();
  if (a_texture) {
    a_texture->SetName(a_image.Name);
    KeepCopy(a_image, *a_texture, request->bytes());
  }
  request->Dispose();
  if (!a_texture) co_return;
  a_texture->DropCopy();
}

Routine LoadFromFile(const ImageData& a_image, Ref<Texture>& a_texture) {
  const std::string file = FilePath(a_image.Name);
  if (!Files::Exists(file)) co_return;
  const Ref<QVWWW::Request> request = QVWWW::RequestContents("file://" + file);
  co_await request;
  if (request->Status() == QVWWW::Status::Success) a_texture = request->texture();
  request->Dispose();
  if (!a_texture) co_return;
  a_texture->SetName(a_image.Name);
  a_texture->DropCopy();
}

Routine Load(const ImageData& a_image, Ref<Texture>& a_texture) {
  if (a_image.Name.empty() || a_image.ImagePath.empty()) co_return;
  if (a_image.PreferLocalAsset) {
    a_texture = ImageCache::InMemory(a_image.ImagePath);
    if (!a_texture) co_await Through(LoadFromFile(a_image, a_texture));
    if (a_texture) co_return;
  }
  co_await Through(LoadFromWeb(a_image, a_texture));
  if (!a_texture) a_texture = ImageCache::InMemory(a_image.ImagePath);
  if (!a_texture) co_await Through(LoadFromFile(a_image, a_texture));
}

void Answer(const ImageData& a_image, const Ref<Texture>& a_texture) {
  if (a_image.Callback) Guarded(nullptr, "the callback for a store image", [&] { a_image.Callback(a_texture); });
}

Routine ProcessQueue() {
  while (!The().imageQueue.empty()) {
    const ImageData image = The().imageQueue.front();
    Ref<Texture> texture;
    try {
      co_await Through(Load(image, texture));
    } catch (const std::exception&) {
      ReportError(nullptr, "loading a store image");
    }
    The().imageQueue.pop_front();
    Answer(image, texture);
  }
  The().m_queueProcessorRunning = false;
}

}  // namespace

void ImageCache::GetImage(const std::string& a_name, const std::string& a_imagePath, bool a_preferLocalAsset,
                          Callback a_callback) {
  The().imageQueue.push_back({a_name, a_imagePath, a_preferLocalAsset, std::move(a_callback)});
  if (!std::exchange(The().m_queueProcessorRunning, true)) Runnable::Run(ProcessQueue(), c_queueRoutine);
}

Ref<Texture> ImageCache::InMemory(const std::string& a_imagePath) {
  const auto found = The().m_localImages.find(a_imagePath);
  return found == The().m_localImages.end() ? nullptr : found->second;
}
void ImageCache::SetImage(const std::string& a_imagePath, const Ref<Texture>& a_image) {
  The().m_localImages[a_imagePath] = a_image;
}
void ImageCache::RemoveFromCache(const std::string& a_imagePath) {
  The().m_localImages.erase(a_imagePath);
}

void ImageCache::Clear() {
  The().m_localImages.clear();
  if (!std::exchange(The().m_queueProcessorRunning, false)) return;
  Runnable::Cancel(c_queueRoutine);
  for (const ImageData& image : std::exchange(The().imageQueue, {})) Answer(image, nullptr);
}

void ImageCache::CullUnusedImages(const std::vector<Ref<ItemCategory>>& a_categories,
                                  const std::vector<Ref<Item>>& a_items) {
  std::set<std::string> used;
  for (const Ref<ItemCategory>& category : a_categories) used.insert(category->imagePath);
  for (const Ref<Item>& item : a_items) used.insert(item->imagePath);
  std::erase_if(The().m_localImages, [&](const auto& a_image) { return !used.contains(a_image.first); });
}

void ImageCache::DeleteCache() {
  Files::DeleteFolder(Folder());
}

}  // namespace qorv
