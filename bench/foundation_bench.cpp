/*
 * Measures the library's list, key table and message database, none of which needs an X server
 * here. Each benchmark prepares its input before the timed loop and also checks the results, so
 * that a quick but wrong answer is reported as an error. The keys are made first and then only
 * looked up, and the messages are written to memory once and read back in each round.
 */
#include <zen/list.h>
#include <zen/messages.h>
#include <zen/table.h>

#include <benchmark/benchmark.h>

#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr int kMillion = 1000000;

void appendAndRemove(benchmark::State& state)
{
    // Only the addresses matter: a million chars give a million different pointers at little cost.
    std::vector<char> values(kMillion);
    for (auto _ : state) {
        ZenList list;
        for (char& value : values)
            list.append(&value);
        unsigned long removed = 0;
        // Values leave in the order in which they came, so the one sought is at the front each
        // time.
        for (char& value : values)
            removed += list.remove(&value);
        if (removed != values.size() || list.first)
            state.SkipWithError("values were lost");
    }
    state.SetItemsProcessed(state.iterations() * kMillion);
}

void lookUpKeys(benchmark::State& state)
{
    std::vector<std::string> names;
    std::vector<ZenKey*> keys;
    for (int i = 0; i < 10000; ++i) {
        names.push_back("name" + std::to_string(i));
        keys.push_back(ZenGetKey(names.back().c_str(), 1));
    }
    for (auto _ : state) {
        int found = 0;
        // Each of the 10,000 names is asked for 100 times. The 0 asks for a lookup, where the 1
        // above allowed a new key.
        for (int i = 0; i < kMillion; ++i)
            found += ZenGetKey(names[i % names.size()].c_str(), 0) == keys[i % names.size()];
        if (found != kMillion)
            state.SkipWithError("a name has another key");
    }
    state.SetItemsProcessed(state.iterations() * kMillion);
    for (ZenKey* key : keys)
        delete key;
}

void loadMessages(benchmark::State& state)
{
    std::stringstream file;
    {
        // The block ends this database before the timing starts, so that the loop reads into fresh
        // ones.
        ZenMessageDatabase database(11);
        for (int i = 0; i < 80000; ++i)
            database.putMessage(("label " + std::to_string(i)).c_str(), ZenGetKey("english", 1), "text", 1);
        database.write(file);
    }
    for (auto _ : state) {
        // Each round must start at the beginning again, as the one before has read on from there.
        file.seekg(0);
        ZenMessageDatabase database(11);
        if (!database.read(file))
            state.SkipWithError("not read");
    }
}

} // namespace

BENCHMARK(appendAndRemove)->Unit(benchmark::kMillisecond)->Repetitions(5);
BENCHMARK(lookUpKeys)->Unit(benchmark::kMillisecond)->Repetitions(5);
BENCHMARK(loadMessages)->Unit(benchmark::kMillisecond);
