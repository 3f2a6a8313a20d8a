"""Pictures on offers, besides the things that they sell."""

from art.places import rays
from art.svg import box, group, sky, soft
from art.things import THINGS


def heap_of_gems(size):
    """A heap of gems, 150 x 100. Size 1 is a single gem, 5 and 6 are a full chest between gems."""
    gem = lambda x, y, scale: group(THINGS["gems"], (x, y), scale=scale)
    if size <= 1:
        return gem(30, 6, .9)
    if size == 2:
        return gem(4, 0, .74) + gem(72, 0, .74) + gem(36, 24, .78)
    if size == 3:
        return gem(38, -6, .74) + gem(0, 10, .7) + gem(80, 10, .7) + gem(20, 34, .7) + gem(60, 34, .7)
    if size == 4:
        return "".join(gem(x, y, .62) for x, y in ((24, -8), (64, -8), (-4, 14), (44, 12), (92, 14), (18, 38), (70, 38)))
    chest = group(THINGS["chest_4"], (23, -12), scale=1.08) if size == 5 else group(THINGS["chest_4"], (17, -10), scale=1.2)
    return chest + gem(-2, 42, .58) + gem(94, 42, .58) + (gem(22, 56, .46) + gem(78, 56, .46) if size > 5 else "")


CHAIN = (600, 314)


def final_picture(figures):
    """What a chain of offers shows when all are bought: two or three heroes on gold, each on his own card."""
    w, h = CHAIN
    heap = "".join(group(THINGS["gold"], (x, y), scale=s) for y, s, places in ((236, .62, range(-24, 590, 58)), (262, .7, range(-50, 590, 62))) for x in places)
    return sky(box(0, 0, w, h), "#fff0b8", "#ffd870", "#f0a83a") + group(rays(w / 2, 150, "#ffffff", .3)) \
        + "".join(soft(x, 150, 120, 130, "#ffffff", .6) + group(figure, (x - 130 * .84, 34), scale=.84) for x, figure in zip((200, 400) if len(figures) == 2 else (100, 500, 300), figures)) + heap
