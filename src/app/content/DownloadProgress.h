#pragma once
#include <cstdint>
#include <string>

#include "engine/system/web/ContentPacks.h"

namespace quillon {

/// How a download stands.
struct DownloadProgress {
  float Progress = 0;  ///< from 0 to 100
  ContentStatus Status = ContentStatus::None;
  bool IsValidToOpenApp = false;  ///< it has ended well
};

enum class DownloadType : std::int32_t { Splash, Background };

/// Tells analytics of a download: of its start at once, and of its end when asked to.
class DownloadReport {
 public:
  DownloadReport(std::string name, DownloadType type);
  void Finish() const;

 private:
  std::string name_;
  std::string trigger_;
  std::int64_t start_;
};

}  // namespace quillon
