/*
 * Pins down in which order an event bus calls its receivers, above all when they join, leave or
 * raise again during a raise. Each Listener adds its name to the shared text called, and Raise()
 * empties that text, raises one event and returns it, so an expectation spells out the calls. The
 * results fit receivers kept in order of their slots and walked by position, which is why a change
 * during the walk can skip one or call it twice.
 */
#include <gtest/gtest.h>

#include "engine/core/ClassState.h"
#include "events/EventPayload.h"
#include "framework/core/EventBus.h"
#include "framework/core/IEvent.h"

namespace quillon {
namespace {

struct Call {
  int Number = 0;
};
struct Unheard {};

std::string called;

/// Notes its name whenever it hears an event, and may then do something else.
class Listener : public IEventReceiver<Call> {
 public:
  explicit Listener(char name) : name_(name) {}
  void Join() { EventBus<>::Register(*this); }
  void Leave() { EventBus<>::UnRegister(*this); }

  std::function<void()> Then;

 private:
  void OnEvent(Call e) override {
    called += name_;
    // Zero isn't written, so plain raises give letters alone.
    if (e.Number) called += std::to_string(e.Number);
    // Spoils just this receiver's copy. If the event were shared, B would note 9 in place of the
    // number raised.
    e.Number = 9;
    if (Then) Then();
  }

  char name_;
};

class EventBusTest : public testing::Test {
 protected:
  // The first three join in this order and so take the first slots; d and e stay outside until a
  // test lets them in.
  EventBusTest() {
    called.clear();
    for (Listener* one : {&a, &b, &c}) one->Join();
  }
  static std::string Raise(int number = 0) {
    called.clear();
    EventBus<Call>::Raise({number});
    return called;
  }

  Listener a{'A'}, b{'B'}, c{'C'}, d{'D'}, e{'E'};
};

TEST_F(EventBusTest, CallsEachReceiverOnceInOrderWithACopyOfItsOwn) {
  EventBus<Unheard>::Raise({});
  a.Join();
  EXPECT_EQ(Raise(5), "A5B5C5");
  d.Leave();
  // Leaving twice, or without having joined, as d does above, has to change nothing.
  b.Leave(), b.Leave();
  EXPECT_EQ(Raise(), "AC");
}

TEST_F(EventBusTest, ReceiversThatGoDuringARaiseShiftTheOthers) {
  a.Then = [&] { a.Leave(); };
  EXPECT_EQ(Raise(), "AC") << "B moved to the place that was already called";
  EXPECT_EQ(Raise(), "BC");

  b.Then = [&] { c.Leave(); };
  EXPECT_EQ(Raise(), "B");
}

TEST_F(EventBusTest, ReceiversThatComeDuringARaiseTakeTheSlotFreedLast) {
  a.Then = [&] { d.Join(); };
  EXPECT_EQ(Raise(), "ABCD") << "without a free slot they come last";
  a.Then = nullptr;

  b.Leave();
  c.Then = [&] { e.Join(); };
  // A, C and D stand at positions 0, 1 and 2. While C at 1 is called, E enters before it, so
  // position 2 is C again and D follows at 3.
  EXPECT_EQ(Raise(), "ACCD") << "E took B's place and moved C up, which is called again";
  EXPECT_EQ(Raise(), "AECD");

  a.Leave(), c.Leave();
  a.Join();
  EXPECT_EQ(Raise(), "EAD") << "the slot freed last goes first";
}

TEST_F(EventBusTest, StartsWithTheFirstSlotAgainOnceNobodyIsLeft) {
  for (Listener* one : {&b, &c, &a}) one->Leave();
  // Reusing the slots freed last would put c first, b second and a third, so "CBA". "CAB" shows
  // that the numbering started over.
  for (Listener* one : {&c, &a, &b}) one->Join();
  EXPECT_EQ(Raise(), "CAB");

  // Also in the middle of a raise: the new ones stand before the position that it has reached.
  c.Then = [&] {
    for (Listener* one : {&a, &b, &c}) one->Leave();
    d.Join(), e.Join();
  };
  // D now stands at position 0, which has been passed, and the walk goes on with E at 1.
  EXPECT_EQ(Raise(), "CE");
}

TEST_F(EventBusTest, ARaiseInsideARaiseWalksOnItsOwn) {
  b.Then = [&] {
    b.Then = nullptr;
    EventBus<Call>::Raise({7});
  };
  // B starts the inner raise in the middle of the outer one. The inner runs through all three, and
  // then the outer goes on with C. B's Then is empty by that time, or the raises would never end.
  EXPECT_EQ(Raise(1), "A1B1A7B7C7C1");
}

TEST_F(EventBusTest, AFailureEndsTheRaiseAndReachesWhoeverRaised) {
  b.Then = [] { throw std::runtime_error("no"); };
  EXPECT_THROW(Raise(), std::runtime_error);
  // Read directly because Raise() never got to return it. C wasn't called.
  EXPECT_EQ(called, "AB");
}

TEST_F(EventBusTest, MoreReceiversThanABlockComeDuringARaise) {
  std::vector<std::unique_ptr<Listener>> crowd;
  a.Then = [&] {
    a.Then = nullptr;
    for (int i = 0; i < 600; ++i) crowd.push_back(std::make_unique<Listener>('.')), crowd.back()->Join();
  };
  EXPECT_EQ(Raise(), "ABC" + std::string(600, '.'));
}

// A receiver destroyed without leaving isn't called, and a new run number silences all that joined
// before it. Leaving with such an old registration does no harm to b, which has joined anew.
TEST_F(EventBusTest, NobodyCallsWhatIsGoneOrOfAnEarlierRun) {
  {
    Listener forgetful('F');
    forgetful.Join();
  }
  EXPECT_EQ(Raise(), "ABC");
  RunNumber::Next();
  EXPECT_EQ(Raise(), "");
  b.Join(), a.Leave();
  EXPECT_EQ(Raise(), "B");
}

struct Other {};

class MoreCurious : public Listener, public IEventReceiver<Other> {
 public:
  MoreCurious() : Listener('M') {}

 private:
  void OnEvent(Other) override { called += "other"; }
};

TEST_F(EventBusTest, AClassAlsoHearsTheEventsOfItsBase) {
  MoreCurious more;
  // One call registers it for both kinds of event, the inherited Call and its own Other.
  EventBus<>::Register(more);
  EXPECT_EQ(Raise(), "ABCM");
  // Raised without the helper, so called keeps "ABCM" and "other" is added to it.
  EventBus<Other>::Raise({});
  EXPECT_EQ(called, "ABCMother");
}

struct Question {
  EventList<int> Answers;
  EventCallback<int> Answered;
};

class Answerer : public IEventReceiver<Question> {
 private:
  void OnEvent(Question question) override {
    question.Answers->push_back(42);
    question.Answered(42);
  }
};

TEST_F(EventBusTest, ListsAndCallbacksAreTheSameForAll) {
  Answerer answerer;
  EventBus<>::Register(answerer);
  // The sum lives inside the callback. If each copy of the event had its own, both raises would
  // end at "42" and not at "84".
  Question question{.Answers = std::make_shared<std::vector<int>>(),
                    .Answered = [sum = 0](int answer) mutable { called = std::to_string(sum += answer); }};
  EventBus<Question>::Raise(question);
  EventBus<Question>::Raise(question);
  EXPECT_EQ(*question.Answers, (std::vector<int>{42, 42}));
  EXPECT_EQ(called, "84");
  // Answerer calls the callback here too, so an empty one has to be harmless.
  EventBus<Question>::Raise({.Answers = question.Answers, .Answered = nullptr});
}

TEST_F(EventBusTest, KeptEventsFindTheirOwnBus) {
  const std::vector<IEvent> kept{Call{1}, Unheard{}, Call{2}};
  // Each kept event goes to the bus of the type it holds, so Unheard reaches nobody here. A bus
  // that is handed an event of another type throws, as checked below.
  for (const IEvent& event : kept) EventBus<>::Raise(event);
  EXPECT_EQ(called, "A1B1C1A2B2C2");
  EXPECT_THROW(EventBus<Call>::RaiseAsInterface(kept[1]), std::bad_any_cast);
}

TEST_F(EventBusTest, AClearedBusEndsTheRaiseAndBeginsAnew) {
  a.Then = [] { EventBus<Call>::Clear(); };
  EXPECT_EQ(Raise(), "A");
  EXPECT_EQ(Raise(), "");
  c.Join(), b.Join();
  a.Leave();
  EXPECT_EQ(Raise(), "CB");
}

}  // namespace
}  // namespace quillon
