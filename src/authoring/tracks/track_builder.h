// Builds the scene of one track from its words: it walks along the ground and puts objects down where it stands.
// Lengths are in units, times in frames. Mistakes throw std::runtime_error.
#pragma once

#include <deque>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "authoring/tracks/open_ground.h"
#include "authoring/tracks/options.h"
#include "foundation/json/document.h"
#include "simulation/config/map_header.h"

namespace Vantrell::Authoring {

class TrackBuilder {
public:
    // The look is a folder of templates that take the place of the theme's.
    TrackBuilder(const Qelm::MapHeader& header, std::string sceneName, std::string look);

    void Walk(char letter, std::span<const double> numbers);
    void Place(std::string_view word, Options& options);
    std::string Finish();  // the text of the scene's file

private:
    // A use of a template. Its parameters are the members of the node.
    using Object = Json::Node;

    void MoveBy(double dx, double dy);

    // One for each word.
    void Pad(Options& options);
    void Mushroom(Options& options);
    void Jelly(Options& options);
    void Road(Options& options);
    void Roof(Options& options);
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
    Object Make(std::string_view kind, Point place) const;  // in the track's look or theme
    Object& Add(std::string_view kind, const Box& box);     // a level object
    Object& AddBouncer(std::string_view kind, const Box& box, int holdFrames, Options& options);
    // An object with a name waits until something fires it. Gives whether it has one.
    bool TakeName(Object& object, Options& options);
    void StartUnlessNamed(Object& object, Options& options);
    void GuideBots();
    void TellBotsToJump(const Box& place, const std::vector<double>& chances);
    void TakeLinks(Object& object, Options& options);
    std::string ReferTo(Object& object);

    Qelm::MapHeader _header;
    std::string _sceneName, _look;
    double _x = 0;
    double _y = 0;
    std::vector<Point> _ground;  // from left to right
    std::vector<Object> _roadsAndBoxes;
    std::vector<Point> _steps;    // up, whose foot runners reach on their feet
    double _thrownUntil = 0;      // by the last pad, mushroom or jelly
    std::vector<Box> _obstacles;  // that a runner may jump over, or onto
    std::deque<Object> _levelObjects;
    std::multimap<std::string, Object*> _named;
    std::vector<std::pair<Object*, std::string>> _firedNames;
    std::vector<std::string> _started;
    int _idCount = 0;
};

}  // namespace Vantrell::Authoring
