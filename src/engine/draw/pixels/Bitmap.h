#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

namespace quillon {

/// A look at pixels that somebody else keeps: rows from top to bottom, each pixel 0xAARRGGBB with its colours already
/// multiplied by its opacity. The number tells pictures apart even when one takes another's place in memory, so the
/// pixels behind one number never change.
struct PixelView {
  const std::uint32_t* Pixels = nullptr;
  int Width = 0;
  int Height = 0;
  int Stride = 0;  ///< pixels from one row to the next
  std::uint32_t Id = 0;

  const std::uint32_t* Row(int y) const { return Pixels + std::ptrdiff_t(y) * Stride; }
  bool operator==(const PixelView&) const = default;
};

/// A number for a picture that never had one before in this process; safe on every thread.
std::uint32_t NextPictureId();

/// Memory that is all zeros. A large piece comes so from the system and goes back to it, and costs nothing before
/// something is drawn there.
void* TakeEmptyMemory(std::size_t bytes);
void GiveBackMemory(void* memory, std::size_t bytes);

template <class T>
struct EmptyMemory {
  using value_type = T;
  static T* allocate(std::size_t count) { return static_cast<T*>(TakeEmptyMemory(count * sizeof(T))); }
  static void deallocate(T* memory, std::size_t count) { GiveBackMemory(memory, count * sizeof(T)); }
  static void construct(T*) {}  // what was not given a value is empty already
  static void construct(T* place, T value) { *place = value; }
  bool operator==(const EmptyMemory&) const = default;
};

/// Pixels of our own, at first fully transparent.
class Bitmap {
 public:
  Bitmap() = default;
  Bitmap(int width, int height) : pixels_(std::size_t(width) * std::size_t(height)), width_(width), height_(height) {}

  int Width() const { return width_; }
  int Height() const { return height_; }
  std::uint32_t* Row(int y) { return pixels_.data() + std::size_t(y) * std::size_t(width_); }
  const std::uint32_t* Row(int y) const { return pixels_.data() + std::size_t(y) * std::size_t(width_); }

  /// What the renderer takes. Call it once the picture is finished, and keep the view.
  PixelView View() const { return {pixels_.data(), width_, height_, width_, NextPictureId()}; }

 private:
  std::vector<std::uint32_t, EmptyMemory<std::uint32_t>> pixels_;
  int width_ = 0;
  int height_ = 0;
};

}  // namespace quillon
