// An event to as many receivers as a full board has tiles, beside plain virtual calls with the same copy.
#include <memory>
#include <vector>

#include "Measure.h"
#include "framework/core/EventBus.h"

namespace quillon {
namespace {

constexpr int Receivers = 300, Raises = 1000;

struct TileMoved {
  int Phase = 0, Layer = 0, Index = 0;
  float X = 0, Y = 0, Seconds = 0;
  bool IsLast = false;
};

class OurTile final : public IEventReceiver<TileMoved> {
 public:
  // The bus gets this very object. The tiles are held by pointer, so they stay where they are
  // while the vector grows.
  OurTile() { EventBus<>::Register(*this); }
  void OnEvent(TileMoved e) override { heard_ += e.Index; }

 private:
  int heard_ = 0;
};

class Listener {
 public:
  virtual ~Listener() = default;
  virtual void OnEvent(TileMoved e) = 0;
};

class PlainTile final : public Listener {
 public:
  // The same addition as in OurTile, so that the two sides differ only in how the event reaches
  // them.
  void OnEvent(TileMoved e) override { heard_ += e.Index; }

 private:
  int heard_ = 0;
};

}  // namespace

// One round is 1000 events to 300 receivers, or 300,000 calls, on either side. Ours may take at
// most twice as long.
Measure MeasureEvents() {
  auto ours = std::make_shared<std::vector<std::unique_ptr<OurTile>>>();
  auto plain = std::make_shared<std::vector<std::unique_ptr<Listener>>>();
  for (int i = 0; i < Receivers; ++i) {
    ours->push_back(std::make_unique<OurTile>());
    plain->push_back(std::make_unique<PlainTile>());
  }
  // The first function captures ours without using it in the loop: that keeps the receivers alive
  // for as long as the measure is.
  return {2,
          [ours] {
            return TimeOf([] {
              for (int i = 0; i < Raises; ++i) EventBus<TileMoved>::Raise({.Index = i});
            });
          },
          [plain] {
            return TimeOf([&] {
              for (int i = 0; i < Raises; ++i) {
                TileMoved event{.Index = i};
                for (const std::unique_ptr<Listener>& tile : *plain) tile->OnEvent(event);
              }
            });
          }};
}

}  // namespace quillon
