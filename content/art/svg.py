"""Functions that draw all pictures: shapes with a dark outline, lit from the upper left."""

import colorsys
import hashlib
import math

INK = "#1d1733"
WHITE = "#fffaf0"
GOLD = "#f5b72e"
STEEL = "#b9c3da"
WOOD = "#8a5430"
ELEMENTS = {"Red": "#e8474d", "Green": "#4cb84a", "Blue": "#3f8ff2", "Yellow": "#f5b72e",
            "Purple": "#9a57e6"}


def parts_of(color):
    return [int(color[i:i + 2], 16) / 255 for i in (1, 3, 5)]


def mix(color, other, part):
    return "#" + "".join(f"{round(255 * (a + (b - a) * part)):02x}"
                         for a, b in zip(parts_of(color), parts_of(other)))


def light(color, part=0.3):
    return mix(color, "#ffffff", part)


def dark(color, part=0.25):
    """Darker and a little towards violet, as shadows are."""
    return mix(color, "#2a1650", part)


def deep(color, part=0.3):
    """Darker in its own hue, as the edges of painted things are."""
    hue, lightness, saturation = colorsys.rgb_to_hls(*parts_of(color))
    return "#" + "".join(f"{round(255 * x):02x}"
                         for x in colorsys.hls_to_rgb(hue, lightness * (1 - part), saturation))


def turned(color, part):
    hue, lightness, saturation = colorsys.rgb_to_hls(*parts_of(color))
    return "#" + "".join(f"{round(255 * x):02x}"
                         for x in colorsys.hls_to_rgb((hue + part) % 1, lightness, saturation))


def group(content, move=(0, 0), turn=0, scale=1, around=(0, 0), alpha=1):
    x, y = around
    flip = scale if isinstance(scale, tuple) else (scale, scale)
    fade = f' opacity="{alpha}"' if alpha != 1 else ""
    return (f'<g transform="translate({move[0] + x:g},{move[1] + y:g}) rotate({turn:g}) '
            f'scale({flip[0]:g},{flip[1]:g}) translate({-x:g},{-y:g})"{fade}>{content}</g>')


def mirrored(content, middle):
    return group(content, around=(middle, 0), scale=(-1, 1))


def flat(path, fill, alpha=1):
    fade = f' fill-opacity="{alpha}"' if alpha != 1 else ""
    return f'<path d="{path}" fill="{fill}"{fade}/>'


def line(path, color=INK, width=4, alpha=1):
    return (f'<path d="{path}" fill="none" stroke="{color}" stroke-width="{width:g}" '
            f'stroke-linecap="round" stroke-linejoin="round" stroke-opacity="{alpha}"/>')


def clipped(content, path):
    """The part of the content inside the path."""
    name = "c" + hashlib.md5(path.encode()).hexdigest()[:10]
    return f'<clipPath id="{name}"><path d="{path}"/></clipPath><g clip-path="url(#{name})">{content}</g>'


def shape(path, fill, width=5, depth=5, inside=""):
    """A solid thing: light on its upper left edge, shadow on the lower right, `inside` drawn on it."""
    body = f'<path d="{path}" fill="{dark(fill, 0.2)}"/>'
    if depth:
        moved = f'transform="translate({-depth:g},{-depth:g})"'
        name = "s" + hashlib.md5(f"{path}{depth}".encode()).hexdigest()[:10]
        body += (f'<path d="{path}" fill="{light(fill, 0.35)}" {moved}/><clipPath id="{name}">'
                 f'<path d="{path}" transform="translate({depth * .55:g},{depth * .55:g})"/></clipPath>'
                 f'<g clip-path="url(#{name})"><path d="{path}" fill="{fill}" {moved}/></g>')
    else:
        body = f'<path d="{path}" fill="{fill}"/>'
    return clipped(body + inside, path) + (line(path, INK, width) if width else "")


def circle(x, y, rx, ry=None):
    ry = ry or rx
    return (f"M{x - rx:g},{y:g}a{rx:g},{ry:g} 0 1 1 {2 * rx:g},0a{rx:g},{ry:g} 0 1 1 {-2 * rx:g},0Z")


def box(x, y, width, height, radius=0):
    r = min(radius, width / 2, height / 2)
    return (f"M{x + r:g},{y:g}h{width - 2 * r:g}q{r:g},0 {r:g},{r:g}v{height - 2 * r:g}q0,{r:g} {-r:g},{r:g}"
            f"h{2 * r - width:g}q{-r:g},0 {-r:g},{-r:g}v{2 * r - height:g}q0,{-r:g} {r:g},{-r:g}Z")


def polygon(*points):
    return "M" + "L".join(f"{x:g},{y:g}" for x, y in points) + "Z"


def around(x, y, count, *radii, start=-90):
    """A polygon whose corners lie on the radii in turn: a star, a wheel, a hexagon."""
    total = count * len(radii)
    return polygon(*((round(x + radii[i % len(radii)] * math.cos(math.radians(start + 360 * i / total)), 2),
                      round(y + radii[i % len(radii)] * math.sin(math.radians(start + 360 * i / total)), 2))
                     for i in range(total)))


def star(x, y, size, inner=0.5):
    return around(x, y, 5, size, size * inner)


def sparkle(x, y, size, color="#ffffff"):
    return flat(around(x, y, 4, size, size * 0.25), color)


def limb(path, fill, thick=17, width=5):
    """An arm, a leg, a tail or a stick along a line."""
    return (line(path, INK, thick + 2 * width - 2) + line(path, dark(fill, 0.15), thick)
            + group(line(path, fill, thick * 0.62), move=(-thick * 0.14, -thick * 0.1)))


def soft(x, y, rx, ry, color, alpha=1, middle=0.0):
    """A glow that fades towards its edge."""
    name = "g" + hashlib.md5(f"{color}{alpha}{middle}".encode()).hexdigest()[:10]
    return (f'<radialGradient id="{name}"><stop offset="{middle}" stop-color="{color}" stop-opacity="{alpha}"/>'
            f'<stop offset="1" stop-color="{color}" stop-opacity="0"/></radialGradient>'
            f'<path d="{circle(x, y, rx, ry)}" fill="url(#{name})"/>')


def sky(path, *colors, x=0, y=1):
    """A path with a gradient from top to bottom, or in another direction."""
    direction = "" if (x, y) == (0, 1) else f"{x}{y}"
    name = "v" + hashlib.md5("".join(map(str, colors + (direction,))).encode()).hexdigest()[:10]
    stops = "".join(f'<stop offset="{i / (len(colors) - 1):g}" stop-color="{color}"/>'
                    for i, color in enumerate(colors))
    return (f'<linearGradient id="{name}" x1="0" y1="0" x2="{x}" y2="{y}">{stops}</linearGradient>'
            f'<path d="{path}" fill="url(#{name})"/>')


def page(content, area, width=None):
    """The SVG file with the part `area` (x, y, width, height) of the content."""
    x, y, w, h = area
    width = width or w
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x:g} {y:g} {w:g} {h:g}" '
            f'width="{width:g}" height="{width * h / w:g}">{content}</svg>')


def eye(x, y, size, iris, look=0):
    """A large round eye; `look` turns it to the side."""
    return (flat(circle(x, y, size * .92, size * 1.05), WHITE) + line(circle(x, y, size * .92, size * 1.05), INK, size * .2)
            + flat(circle(x + look, y + size * .08, size * .64, size * .74), dark(iris, 0.35))
            + flat(circle(x + look, y + size * .2, size * .55, size * .56), iris)
            + flat(circle(x + look, y + size * .08, size * .33, size * .38), INK)
            + flat(circle(x + look - size * .24, y - size * .26, size * .24), "#ffffff")
            + flat(circle(x + look + size * .26, y + size * .36, size * .12), "#ffffff"))


def flame(x=50, y=54, s=1.0):
    return group(shape("M2,-42C20,-22 34,-8 28,16Q20,38 0,38Q-22,38 -28,14C-32,-8 -14,-14 -12,-28Q-2,-22 0,-14Q6,-26 2,-42Z", "#ff6a2e") + flat("M0,-8Q16,8 12,22Q8,32 0,32Q-10,32 -13,20Q-12,8 0,-8Z", "#ffd24a"), (x, y), scale=s)
