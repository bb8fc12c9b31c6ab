// Builds one map from the words of a track: it walks along the ground and puts objects down where it stands.
// Lengths are in units, times in frames. Mistakes throw std::runtime_error.
#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "authoring/tracks/options.h"
#include "simulation/config/map_config.h"

namespace Vantrell::Authoring {

class TrackBuilder {
public:
    TrackBuilder();

    void Walk(char letter, std::span<const double> numbers);
    void Place(std::string_view word, Options& options);
    Qelm::MapConfig Finish();

private:
    struct Box {
        double left, bottom, width, height;
    };

    void MoveBy(double dx, double dy);

    // One for each word.
    void Pad(Options& options);
    void Mushroom(Options& options);
    void Jelly(Options& options);
    void Road(Options& options);
    void Lift(Options& options);
    void Cloud(Options& options);
    void Crusher(Options& options);
    void Spikes(Options& options);
    void Trigger(Options& options);
    void Switch(Options& options);
    void Portal(Options& options);
    void Loop(Options& options);
    void Bots(Options& options);

    // Where the options put something of this size: with its bottom at their y, or with its top.
    Box Standing(Options& options, double width, double height) const;
    Box Hanging(Options& options, double width, double height) const;
    Qelm::TerrainChunk& Add(const Box& box);  // valid until the next one
    Qelm::TerrainChunk& AddPassable(const Box& box);
    Qelm::TerrainChunk& AddBouncer(const Box& box, Qelm::ChunkType type, Options& options);
    // An object with a name waits until something fires it. Gives whether it has one.
    bool TakeName(Qelm::TerrainChunk& object, Options& options);
    void StartUnlessNamed(Qelm::TerrainChunk& object, Options& options);
    void TakeLinks(const Qelm::TerrainChunk& object, Options& options);

    double _x = 0;
    double _y = 0;
    std::vector<Qelm::Vector2D> _ground;  // from left to right
    Qelm::MapConfig _map;
    std::multimap<std::string, int> _idsByName;
    std::multimap<int, std::string> _firedNames;  // by the id of who fires them
    std::vector<int> _startedIds;
};

}  // namespace Vantrell::Authoring
