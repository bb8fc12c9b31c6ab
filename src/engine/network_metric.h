// Records how many bits each entity's updates took, frame by frame, beside what server and client held for that frame.
// For tools that show it to developers; the race never reads it. State is the type of the snapshots.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace Vantrell::NOX {

// Marks a field of a snapshot that isn't worth comparing.
struct NetworkMetricVisualizerIgnoreField {};

template <class State>
struct StateMetric {
    static constexpr int ColorIndexGreen = 0;
    static constexpr int ColorIndexBlue = 1;
    static constexpr int ColorIndexMagenta = 2;
    static constexpr int ColorIndexYellow = 3;
    static constexpr int ColorIndexBlack = 4;
    static constexpr int ColorIndexCyan = 5;
    static constexpr int ColorIndexWhite = 6;
    static constexpr int ColorIndexRed = 7;
    static constexpr int LastColorIndexSet = ColorIndexRed;

    int Id = 0;
    int HeaderBits = 0;
    int Bits = 0;
    std::shared_ptr<const State> ServerState;
    std::shared_ptr<const State> ClientState;  // what the client had predicted
    bool UsingDeltaCompression = false;
    int ColorType = ColorIndexGreen;
};

template <class State>
class FrameDataMetric {
public:
    // An entity's first metric of the frame stays, unless overwrite is set.
    void AddStateMetric(const StateMetric<State>& metric, bool overwrite) {
        if (overwrite) {
            _metricByEntity.insert_or_assign(metric.Id, metric);
        } else {
            _metricByEntity.emplace(metric.Id, metric);
        }
    }

    const StateMetric<State>* GetEntityData(int entityId) const {
        const auto found = _metricByEntity.find(entityId);
        return found == _metricByEntity.end() ? nullptr : &found->second;
    }

    std::vector<StateMetric<State>> GetAllEntitiesUpdatedThisFrame() const {
        std::vector<StateMetric<State>> metrics;
        for (const auto& [id, metric] : _metricByEntity) metrics.push_back(metric);
        return metrics;
    }

private:
    std::map<int, StateMetric<State>> _metricByEntity;
};

template <class State>
class NetworkMetric {
public:
    // Null when the frame has no record and none is to be created.
    FrameDataMetric<State>* GetMetric(int64_t frame, bool createIfMissing) {
        if (const auto found = _metricsPerFrame.find(frame); found != _metricsPerFrame.end()) return &found->second;
        if (!createIfMissing) return nullptr;
        _maxFrame = std::max(_maxFrame, frame);
        return &_metricsPerFrame[frame];
    }

    int64_t GetMaxFrame() const { return _maxFrame; }

private:
    std::map<int64_t, FrameDataMetric<State>> _metricsPerFrame;
    int64_t _maxFrame = 0;  // the highest frame with a record
};

}  // namespace Vantrell::NOX
