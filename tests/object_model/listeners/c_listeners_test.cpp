// Listeners of other libraries: records in lists.
#include "include/listeners.h"

#include "tests/object_model/test_classes.h"

namespace {

// Listeners are plain functions without captures, so they record their calls in this shared
// string. takeCalls also empties it, so each check sees only what happened since the last one.
std::string calls;
std::string takeCalls() { return std::exchange(calls, ""); }

TEST(ListenerList, TakesItsOwnKindOnly) {
    ListenerList* list = newUpdateListenerList();
    UpdateListener_tag *a = newUpdateListener([](double) { calls += "a"; }),
                       *b = newUpdateListener([](double) { calls += "b"; });
    ChildListener_tag* child = newChildListener(nullptr, nullptr);
    // 0 means added and 2 means null or a listener of another kind; a missing list gives 5. The
    // same listener may be added twice and is then called twice, in the order of adding: "aba".
    const struct {
        void* listener;
        int result;
    } cases[] = {{a, 0}, {nullptr, 2}, {child, 2}, {b, 0}, {a, 0}};
    for (const auto& c : cases) EXPECT_EQ(addListenerToList(list, c.listener), c.result);
    EXPECT_EQ(addListenerToList(nullptr, a), 5);
    notifyListenerList(list, 1, 0, nullptr);
    EXPECT_EQ(takeCalls(), "aba");
    // Removes both entries of a, not just one.
    removeListenerFromList(list, a);
    notifyListenerList(list, 1, 0, nullptr);
    EXPECT_EQ(takeCalls(), "b");
    // Freeing the list does not free its listeners; each is deleted on its own.
    freeListenerList(list);
    deleteUpdateListener(a);
    deleteUpdateListener(b);
    deleteChildListener(child);
}

ListenerList* changing;
UpdateListener_tag *first, *second, *late;

TEST(ListenerList, MayChangeWhileItIsNotified) {
    changing = newUpdateListenerList();
    // The listener removes and deletes itself and the next one during its own call. The
    // notification must not touch either record afterwards, and late, added meanwhile, has to wait
    // for the next round.
    first = newUpdateListener([](double) {
        calls += "first";
        removeListenerFromList(changing, first);
        removeListenerFromList(changing, second);
        addListenerToList(changing, late);
        deleteUpdateListener(first);
        deleteUpdateListener(second);
    });
    second = newUpdateListener([](double) { calls += "second"; });
    // Frees the list that is being walked, so nothing may be read from it once this returns.
    late = newUpdateListener([](double) {
        calls += "late";
        freeListenerList(changing);
    });
    for (UpdateListener_tag* listener : {first, second}) addListenerToList(changing, listener);
    notifyListenerList(changing, 1, 0, nullptr);
    EXPECT_EQ(takeCalls(), "first");
    addListenerToList(changing, late);
    notifyListenerList(changing, 1, 0, nullptr);
    EXPECT_EQ(takeCalls(), "late") << "the list is gone after the first call";
    deleteUpdateListener(late);
}

TEST(PhaseListeners, HearOfTwoPhases) {
    DestructionListener_tag* both =
        newDestructionListener([](double h) { calls += "0:" + std::to_string(int(h)); }, [](double) { calls += "1"; });
    DestructionListener_tag* none = newDestructionListener(nullptr, nullptr);
    ListenerList* list = newDestructionListenerList();
    addListenerToList(list, none);
    addListenerToList(list, both);
    // Phase 0 calls the first function and phase 1 the second, while phase 2 calls neither. Null
    // functions are skipped. With handle 7 this gives "0:7" and then "1".
    for (int phase : {0, 1, 2}) notifyListenerList(list, 7, phase, nullptr);
    EXPECT_EQ(takeCalls(), "0:71");
    freeListenerList(list);
    deleteDestructionListener(both);
    deleteDestructionListener(none);
}

void noteIndex(double, PropertyChangeEvent_tag* e) { calls += std::to_string(e->propertyIndex); }

TEST(AccessListeners, SeeTheirOwnNumbers) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    // Each map gives the properties its own numbers: Width is 0 in map and 1 in otherMap. An event
    // carries the object's own index, which has to be translated for each listener.
    const char* names[] = {"Width", "Label"};
    const int ids[] = {0, 1}, swapped[] = {1, 0}, someWrong[] = {0, -1, 2};
    static PropertyMap_tag *const map = newPropertyMap("testbox"), *const otherMap =
                                                                       newPropertyMap("testbox");  // never freed
    addPropertiesToPropertyMap(map, 2, names, ids);
    addPropertiesToPropertyMap(otherMap, 2, names, swapped);
    AccessListener_tag *one = newAccessListener(map), *other = newAccessListener(otherMap);
    // 3 stands for a number that the map does not have, 2 for a missing listener.
    EXPECT_EQ(setPreSetListenerMethod(one, nullptr, 2), 3);
    EXPECT_EQ(setPreSetListenerMethod(nullptr, nullptr, 0), 2);
    // Despite the result 3, the valid number 0 in the list takes effect, as the row for phase 3
    // shows below.
    EXPECT_EQ(setPostGetListenerMethods(one, noteIndex, 3, someWrong), 3);
    EXPECT_EQ(setPostSetListenerMethods(one, noteIndex, 2, ids), 0);
    EXPECT_EQ(setPostSetListenerMethods(other, noteIndex, 2, ids), 0);
    // Number 1 is Width in otherMap, so this function hears of the same property as number 0 of
    // one.
    EXPECT_EQ(setPreSetListenerMethod(
                  other,
                  [](double, PropertyChangeEvent_tag*) {
                      calls += "other";
                      return listenerContinues;
                  },
                  1),
              0);

    ListenerList* list = newAccessListenerList();
    addListenerToList(list, one);
    addListenerToList(list, other);
    PropertyChangeEvent_tag width = {propertyMapClientToIndex(map, 0)}, unknown = {width.propertyIndex + 1000};
    double box = it.number("b");
    // Phase 0 is before a set, 1 after a set and 3 after a get. One change of Width in phase 1
    // gives "01": 0 as one numbers it, then 1 as other does.
    const struct {
        int phase;
        PropertyChangeEvent_tag* event;
        const char* calls;
    } cases[] = {{1, &width, "01"}, {3, &width, "0"}, {0, &width, "other"}, {1, &unknown, ""}, {4, &width, ""}};
    for (const auto& c : cases) {
        // The event must come back with its own index, whatever numbers the listeners were shown.
        const int index = c.event->propertyIndex;
        EXPECT_EQ(notifyListenerList(list, box, c.phase, c.event), 0);
        EXPECT_EQ(takeCalls(), c.calls) << c.phase;
        EXPECT_EQ(c.event->propertyIndex, index);
    }
    // A listener that stops the set makes the notification return 1, and other, next in the list,
    // is no longer asked.
    setPreSetListenerMethod(
        one, [](double, PropertyChangeEvent_tag*) { return listenerStops; }, 0);
    EXPECT_EQ(notifyListenerList(list, box, 0, &width), 1);
    EXPECT_EQ(takeCalls(), "");
    // The first listener deletes the object, so the second must not be called with a dead handle.
    // The result is still 0.
    setPostSetListenerMethod(
        one, [](double, PropertyChangeEvent_tag*) { objectHost().run("delete(b)"); }, 0);
    EXPECT_EQ(notifyListenerList(list, box, 1, &width), 0);
    EXPECT_EQ(takeCalls(), "") << "the object is gone";
    freeListenerList(list);
    deleteAccessListener(one);
    deleteAccessListener(other);
}

}  // namespace
