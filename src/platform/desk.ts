/** Whatever a finger does can be done at a desk. Fetched only where there is a mouse. */
import './keys'
import './mouse'
